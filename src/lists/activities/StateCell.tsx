import type { MouseEvent } from 'react'
import { useUser } from '../../core/user.tsx'
import { usePermissions } from '../../data/permissions.ts'
import { hasUserRight, UserRight } from '../../data/rights.ts'
import { useDataMutation } from '../../data/save.ts'
import { useT } from '../../i18n/texts.ts'
import { enumerations, enumerationText } from '../../pickers/enumerations.tsx'
import type { CellProps } from '../../tables/schema.ts'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import css from './activities.module.css'

interface Props extends CellProps<string> {
  entity: 'task' | 'ticket'
  mayChange: boolean
}

/** The state of a record with a button that closes or reopens it, without opening the record or selecting its row. */
function StateCell({ entity, mayChange, value, row, column }: Props) {
  const t = useT()
  const name = `${entity}Status` as const
  const [save] = useDataMutation({
    untyped: true,
    entity,
    responseData: { id: null, [column.id]: null },
  })
  if (!value) return null
  const next = value === 'ERLEDIGT' ? 'OFFEN' : 'ERLEDIGT'
  const change = (event: MouseEvent) => {
    event.stopPropagation()
    void save({ id: row.original.id, [column.id]: next })
  }
  return (
    <span className={css.state}>
      <span onClick={stop} onDoubleClick={stop}>
        <IconButtonWithTooltip
          quiet
          size="small"
          icon={enumerations[name].mark!(value)}
          tooltip={enumerationText(name, next)}
          disabled={!mayChange}
          disableReason={t('RIGHTS.MISSING')}
          onClick={change}
        />
      </span>
      <span title={enumerationText(name, value)}>{enumerationText(name, value)}</span>
    </span>
  )
}
const stop = (event: MouseEvent) => event.stopPropagation()

/** With the right to change one's own tasks besides the right to change all, only one's own can be closed here. */
export function TaskStateCell(cell: CellProps<string>) {
  const user = useUser()
  const holds = (right: UserRight) => hasUserRight(right, user?.benutzerRechte)
  const mayChange =
    holds(UserRight.TelefonateAufgabenNotizenAnlegenAendern) &&
    (!holds(UserRight.TelefonateAufgabenNotizenAendernLoeschenEigene) ||
      cell.row.original.user?.id === user?.benutzerCode)
  return <StateCell {...cell} entity="task" mayChange={mayChange} />
}

export function TicketStateCell(cell: CellProps<string>) {
  const { canEdit } = usePermissions().untypedPermissions('ticket')
  return <StateCell {...cell} entity="ticket" mayChange={canEdit(cell.row.original)} />
}
