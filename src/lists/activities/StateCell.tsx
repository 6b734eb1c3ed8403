import type { MouseEvent } from 'react'
import { notify } from '../../core/notify.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { usePermissions } from '../../data/permissions.ts'
import { useReadRecords } from '../../data/readRecords.ts'
import { hasUserRight, UserRight } from '../../data/rights.ts'
import { useDataMutation } from '../../data/save.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { isHtmlEmpty } from '../../lib/text.ts'
import { enumerations, enumerationText } from '../../pickers/enumerations.tsx'
import type { CellProps } from '../../tables/schema.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import css from './activities.module.css'

interface Props extends CellProps<string> {
  entity: 'task' | 'ticket'
  mayChange: boolean
  /** Why the record cannot be closed as it is, if so. */
  findObjection?: () => Promise<TextKey | undefined>
}

/** The state of a record with a button that closes or reopens it, without opening the record or selecting its row. */
function StateCell({ entity, mayChange, findObjection, value, row, column }: Props) {
  const t = useT()
  const name = `${entity}Status` as const
  const [save] = useDataMutation({
    untyped: true,
    entity,
    responseData: { id: null, [column.id]: null },
  })
  if (!value) return null
  if (row.original.isGrouped) return enumerationText(name, value)
  const next = value === 'ERLEDIGT' ? 'OFFEN' : 'ERLEDIGT'
  const change = async () => {
    const objection = next === 'ERLEDIGT' && (await findObjection?.())
    if (objection) notify({ text: t(objection), variant: 'error', autoHideDuration: 3000 })
    else await save({ id: row.original.id, [column.id]: next })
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
          // What went wrong on the way has been told.
          onClick={() => void change().catch(() => {})}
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

/** Where the company wants to know how a ticket was solved, none is closed without it. The second state is free. */
export function TicketStateCell(cell: CellProps<string>) {
  const { id } = cell.row.original
  const { canEdit } = usePermissions().untypedPermissions('ticket')
  const { value: needsSolution } = useSetting(SettingsCatalogue.isTicketSolutionRequiered())
  const read = useReadRecords()
  const findObjection = async () => {
    const [ticket] = await read({
      untyped: true,
      entity: 'ticket',
      data: { id: null, solutionText: null },
      filter: [{ id: { $eq: id } }],
    })
    return isHtmlEmpty(ticket?.solutionText) ? 'TICKET_STATUS_PICKER.PREVENT_MESSAGE' : undefined
  }
  return (
    <StateCell
      {...cell}
      entity="ticket"
      mayChange={canEdit(cell.row.original)}
      findObjection={needsSolution && cell.column.id === 'status1' ? findObjection : undefined}
    />
  )
}
