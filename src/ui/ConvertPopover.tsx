import MenuItem from '@mui/material/MenuItem'
import { useState } from 'react'
import { entityName, useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { IconButtonWithTooltip } from './IconButtonWithTooltip.tsx'
import { ConvertIcon } from './icons.tsx'
import css from './layout.module.css'
import { Menu } from './Menu.tsx'
import { TitledDivider } from './TitledDivider.tsx'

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
export function ConvertPopover({
  open,
  anchorEl,
  onClose,
  onClick,
  convertTypes,
  copyTypes = [],
  copyTitle,
  convertTitle,
}: Props) {
  const t = useT()
  const sections = [
    { title: copyTitle, targets: copyTypes },
    { title: convertTitle, targets: convertTypes },
  ].filter(({ targets }) => targets.length > 0)
  const choose = (target: EntityType) => {
    onClose()
    onClick(target)
  }
  return (
    <Menu open={open} anchorEl={anchorEl} onClose={onClose}>
      {sections.flatMap(({ title = t('COMMON.TAKE.DATA.IN'), targets }, section) => [
        <TitledDivider key={section} title={title} className={css.menuHead} />,
        ...targets.map((target) => (
          <MenuItem key={`${section} ${target}`} onClick={() => choose(target)}>
            {entityName(target)}
          </MenuItem>
        )),
      ])}
    </Menu>
  )
}

/** Opens it below itself. */
export function ConvertButton(conversion: Conversion) {
  const t = useT()
  const [anchor, setAnchor] = useState<Element | null>(null)
  return (
    <>
      <IconButtonWithTooltip
        icon={<ConvertIcon size={20} />}
        tooltip={t('MASK.CONVERT')}
        aria-haspopup="menu"
        onClick={(event) => setAnchor(event.currentTarget)}
      />
      <ConvertPopover {...conversion} open={!!anchor} anchorEl={anchor} onClose={() => setAnchor(null)} />
    </>
  )
}
