import Menu from '@mui/material/Menu'
import MenuItem from '@mui/material/MenuItem'
import { entityName, useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import css from './layout.module.css'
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

interface Props {
  open: boolean
  anchorEl: Element | null
  onClose: () => void
  onClick: (target: EntityType) => void
  /** The record's own kind. */
  exclude?: EntityType
  convertTypes?: readonly EntityType[]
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
  exclude,
  convertTypes = defaultConvertTypes,
  copyTypes = [],
  copyTitle,
  convertTitle,
}: Props) {
  const t = useT()
  const sections = [
    { title: copyTitle, targets: copyTypes },
    { title: convertTitle, targets: convertTypes.filter((target) => target !== exclude) },
  ].filter(({ targets }) => targets.length > 0)
  const choose = (target: EntityType) => {
    onClose()
    onClick(target)
  }
  return (
    <Menu open={open} anchorEl={anchorEl} onClose={onClose}>
      {sections.flatMap(({ title = t('COMMON.TAKE.DATA.IN'), targets }) => [
        <TitledDivider key={title} title={title} className={css.menuHead} />,
        ...targets.map((target) => (
          <MenuItem key={title + target} onClick={() => choose(target)}>
            {entityName(target)}
          </MenuItem>
        )),
      ])}
    </Menu>
  )
}
