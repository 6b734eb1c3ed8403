import MenuItem from '@mui/material/MenuItem'
import { useState } from 'react'
import { entityName, useT } from '../../i18n/texts.ts'
import type { EntityType } from '../../model/index.ts'
import { ActionIconButton } from '../buttons/iconButtons.tsx'
import css from '../look/layout.module.css'
import { TitledDivider } from '../look/TitledDivider.tsx'
import { ContextMenuDismissTrigger } from './ContextMenu.tsx'
import { Menu } from './Menu.tsx'

/** What any record of an activity can be taken over into. */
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

/** Into what a record can be taken over, and what that does. */
export interface Conversion {
  onClick: (target: EntityType) => void
  convertTypes: readonly EntityType[]
  copyTypes?: readonly EntityType[]
  copyTitle?: string
  convertTitle?: string
}

/** Asks into which kind of record another one is to be taken over. */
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

/** The entries of a menu that asks so; a context menu is closed by them. */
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

/** Opens it below itself. */
export function ConvertButton(conversion: Conversion) {
  const [anchor, setAnchor] = useState<Element | null>(null)
  return (
    <>
      <ActionIconButton action="convert" aria-haspopup="menu" onClick={(event) => setAnchor(event.currentTarget)} />
      <ConvertPopover {...conversion} open={!!anchor} anchorEl={anchor} onClose={() => setAnchor(null)} />
    </>
  )
}
