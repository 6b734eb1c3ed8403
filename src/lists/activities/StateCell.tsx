import type { MouseEvent } from 'react'
import { useUser } from '../../core/user.tsx'
import { usePermissions } from '../../data/permissions.ts'
import { hasUserRight, UserRight } from '../../data/rights.ts'
import { useT } from '../../i18n/texts.ts'
import type { RecordRules } from '../../masks/record/record.ts'
import { useChangeRecord } from '../../masks/record/useChangeRecord.ts'
import { enumerations, enumerationText } from '../../pickers/enumerations.tsx'
import { taskRecord } from '../../records/activities.ts'
import { useTicketRecord } from '../../records/ticket.ts'
import type { CellProps } from '../../tables/columns.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { useIsMeant } from '../../ui/layers/doubleClicks.ts'
import css from './activities.module.css'

interface Props extends CellProps<string> {
  entity: 'task' | 'ticket'
  record: RecordRules
  mayChange: boolean
}

/**
 * The state of a record with a button that closes or reopens it. The button does not open the record or select its row.
 */
function StateCell({ entity, record, mayChange, value, row, column }: Props) {
  const t = useT()
  const name = `${entity}Status` as const
  const change = useChangeRecord(record)
  const isMeant = useIsMeant(row.original.id)
  if (!value) return null
  if (row.original.isGrouped) return enumerationText(name, value)
  const next = value === 'ERLEDIGT' ? 'OFFEN' : 'ERLEDIGT'
  const onClick = () => {
    // The error is already shown.
    if (isMeant()) change(row.original.id, { [column.id]: next }).catch(() => {})
  }
  return (
    <span className={css.state}>
      <span onClick={stop} onDoubleClick={stop}>
        <IconButtonWithTooltip
          quiet
          size="small"
          icon={enumerations[name].mark!(value)}
          tooltip={enumerationText(name, next)}
          of={row.original.title}
          disabled={!mayChange}
          disableReason={t('RIGHTS.MISSING')}
          // Otherwise Tab would lead through all rows before it reaches the preview, which can change the state, too.
          tabIndex={-1}
          onClick={onClick}
        />
      </span>
      <span title={enumerationText(name, value)}>{enumerationText(name, value)}</span>
    </span>
  )
}
const stop = (event: MouseEvent) => event.stopPropagation()

/** Users who also have the right "own tasks" can only close their own tasks here. */
export function TaskStateCell(cell: CellProps<string>) {
  const user = useUser()
  const holds = (right: UserRight) => hasUserRight(right, user?.benutzerRechte)
  const mayChange =
    holds(UserRight.TelefonateAufgabenNotizenAnlegenAendern) &&
    (!holds(UserRight.TelefonateAufgabenNotizenAendernLoeschenEigene) ||
      cell.row.original.user?.id === user?.benutzerCode)
  return <StateCell {...cell} entity="task" record={taskRecord} mayChange={mayChange} />
}

export function TicketStateCell(cell: CellProps<string>) {
  const { canEdit } = usePermissions().untypedPermissions('ticket')
  return <StateCell {...cell} entity="ticket" record={useTicketRecord()} mayChange={canEdit(cell.row.original)} />
}
