import { notify } from '../../../core/notify.ts'
import { isOpenProject } from '../../../data/entitySearch.ts'
import type { AnyRecord, DataFilter } from '../../../data/request.ts'
import { type TextKey, t, useT } from '../../../i18n/texts.ts'
import { PickerFooter } from '../../../pickers/PickerFooter.tsx'
import { isProjectClosed, RecordPicker } from '../../../pickers/RecordPicker.tsx'
import { SimpleEntityPicker } from '../../../pickers/SimpleEntityPicker.tsx'
import type { CellProps } from '../../../tables/columns.ts'
import { CostCenterPickerCell, LedgerAccountPickerCell, PickerCell } from '../../pickerCells.tsx'
import { useBookingsContext } from './BookingsContext.ts'

export interface BookingCellProps extends Pick<CellProps<AnyRecord | null | undefined>, 'value' | 'row' | 'column'> {
  /** Only set while the row is open. */
  autoFocus?: boolean
}

/** The props of a cell with a picker. A choice is sent at once. */
function useChoice({ value, row, column, autoFocus }: BookingCellProps, title: TextKey) {
  const t = useT()
  const { choose, open, newKey, disabled } = useBookingsContext()
  return {
    'aria-label': value ? undefined : t(title),
    value,
    disabled,
    autoFocus,
    // Tab only stops at the cells of the open row.
    tabIndex: autoFocus === undefined ? -1 : 0,
    onOpen: () => open({ row: row.id, column: column.id }),
    onChange: (record: AnyRecord | null) => {
      // Choosing the selected record again clears a cell. In the empty row it accepts the proposed record instead.
      const proposed = row.original.key === newKey ? value : null
      choose(row.original.key, column.id, record ?? proposed ?? null)
    },
  }
}

export const AccountCell = (cell: BookingCellProps) => (
  <LedgerAccountPickerCell {...useChoice(cell, 'BOOKINGS_TABLE.COLUMNS.LEDGER_ACCOUNT')} data={{ taxKey: null }} />
)
export const BookingCostCenterCell = (cell: BookingCellProps) => (
  <CostCenterPickerCell {...useChoice(cell, 'BOOKINGS_TABLE.COLUMNS.COST_CENTER')} />
)

export const CostGroupCell = (cell: BookingCellProps) => (
  <PickerCell
    {...useChoice(cell, 'BOOKINGS_TABLE.COLUMNS.COST_GROUP')}
    hint={cell.value?.name}
    picker={<SimpleEntityPicker entity="lookUp" operationName="GetCostGroups" vars={{ type: 'KOSTENGRUPPEN' }} />}
  />
)

const bookable: DataFilter = [isOpenProject, { lockExternalServices: { $eq: 0 } }]
const wanted = { lockExternalServices: null, projectStatus: { id: null, closedStatus: null } } as const

/** Rejects projects that no longer accept bookings, because the picker offers them, too. */
export function ProjectCell(cell: BookingCellProps) {
  const { onChange, ...choice } = useChoice(cell, 'BOOKINGS_TABLE.COLUMNS.PROJECT')
  const choose = (project: AnyRecord | null) => {
    const objection = project?.lockExternalServices
      ? 'VALIDATION.INBOUND_INVOICES.PROJECT_LOCKED_EXTERNAL_SERVICES'
      : project && isProjectClosed(project) && 'VALIDATION.INBOUND_INVOICES.PROJECT_CLOSED'
    if (objection) notify({ text: t(objection), variant: 'error' })
    else onChange(project)
  }
  return (
    <PickerCell
      {...choice}
      onChange={choose}
      hint={cell.value?.name}
      picker={<RecordPicker of="project" favorites prefilter={bookable} />}
      footer={<PickerFooter entity="project" data={{ id: null, number: null, ...wanted }} />}
    />
  )
}
