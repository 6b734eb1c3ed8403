import MenuItem from '@mui/material/MenuItem'
import { useState } from 'react'
import { entityName, useT } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'
import type { IconButtonProps } from '../buttons/IconButtonWithTooltip.tsx'
import { ActionIconButton } from '../buttons/iconButtons.tsx'
import css from '../look/layout.module.css'
import { TitledDivider } from '../look/TitledDivider.tsx'
import { ContextMenuDismissTrigger } from './ContextMenu.tsx'
import { Menu } from './Menu.tsx'

/** The kinds of record that an activity can be converted to. */
export const defaultConvertTypes: readonly EntityType[] = [
  'task',
  'eMail',
  'callMemo',
  'note',
  'appointment',
  'visitationReport',
]

interface Props extends Conversion {
  open: boolean
  anchorEl: Element | null
  onClose: () => void
}

/** The kinds of record that a record can be converted or copied to. */
export interface Conversion {
  onClick: (target: EntityType) => void
  convertTypes: readonly EntityType[]
  copyTypes?: readonly EntityType[]
  copyTitle?: string
  convertTitle?: string
}

/** A menu with the kinds of record that a record can be converted to. */
export const ConvertPopover = ({ open, anchorEl, onClose, onClick, ...conversion }: Props) => (
  <Menu open={open} anchorEl={anchorEl} onClose={onClose}>
    <ConvertTargets
      {...conversion}
      onClick={(target) => {
        onClose()
        onClick(target)
      }}
    />
  </Menu>
)

/** The entries of that menu. They also close a context menu around them. */
export function ConvertTargets({ onClick, convertTypes, copyTypes = [], copyTitle, convertTitle }: Conversion) {
  const t = useT()
  const sections = [
    { title: copyTitle, targets: copyTypes },
    { title: convertTitle, targets: convertTypes },
  ].filter(({ targets }) => targets.length > 0)
  return sections.flatMap(({ title = t('COMMON.TAKE.DATA.IN'), targets }, section) => [
    <TitledDivider key={section} title={title} className={css.menuHead} />,
    ...targets.map((target) => (
      <MenuItem key={`${section} ${target}`} className={ContextMenuDismissTrigger} onClick={() => onClick(target)}>
        {entityName(target)}
      </MenuItem>
    )),
  ])
}

/** A button that opens the menu below it. */
export function ConvertButton({ size, ...conversion }: Conversion & Pick<IconButtonProps, 'size'>) {
  const [anchor, setAnchor] = useState<Element | null>(null)
  return (
    <>
      <ActionIconButton
        action="convert"
        size={size}
        aria-haspopup="menu"
        aria-expanded={!!anchor}
        onClick={(event) => setAnchor(event.currentTarget)}
      />
      <ConvertPopover {...conversion} open={!!anchor} anchorEl={anchor} onClose={() => setAnchor(null)} />
    </>
  )
}
