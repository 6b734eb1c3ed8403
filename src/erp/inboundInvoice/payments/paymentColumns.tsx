/*
 * Describes the columns of the payments table, in one order for wide screens and another for
 * phones. Most columns only name a cell type or an editor, but the account has its own component,
 * which reaches the table through a context. That context passes on whether the table is locked
 * and the callbacks to open a cell and to change a row.
 */
import { createContext } from 'react'
import type { AnyRecord } from '../../../data/request.ts'
import { useT } from '../../../i18n/texts.ts'
import { useRequired } from '../../../lib/useRequired.ts'
import type { CellProps, Column } from '../../../tables/columns.ts'
import { PersonCell } from '../../../tables/PersonCell.tsx'
import type { OpenCell } from '../../grid/EditableGrid.tsx'
import { accountsOfKind, LedgerAccountPickerCell } from '../../pickerCells.tsx'

interface PaymentsBag {
  disabled: boolean
  /**
   * Merges the given values into the payment with this row id; its other values stay.
   */
  edit: (row: string, values: AnyRecord) => void
  open: (cell: OpenCell) => void
}

/**
 * There is no usable default, so a cell outside the provider fails with the message given in the
 * cell.
 */
export const PaymentsContext = createContext<PaymentsBag | undefined>(undefined)

/**
 * The same props serve the closed and the open cell, since one component draws both.
 */
interface PaymentCellProps extends Pick<CellProps<AnyRecord | null | undefined>, 'value' | 'row' | 'column'> {
  /** Only set while the row is open. */
  autoFocus?: boolean
}

/** The account that the payment was made from, or that the discount is booked on. */
function AccountCell({ value, row, column, autoFocus }: PaymentCellProps) {
  const t = useT()
  const bag = useRequired(PaymentsContext, 'Payments must stand within their table.')
  // While the row is closed, autoFocus is undefined and the picker is left out of the Tab order,
  // but it can still be opened directly. Opening it reports the cell, so the table selects the
  // row.
  return (
    <LedgerAccountPickerCell
      hideTooltip
      aria-label={value ? undefined : t('PAYMENTS_MASK.TABLE.COLUMNS.LEDGER_ACCOUNT_NUMBER')}
      overridePrefilter={payingAccounts}
      label={(account) => account?.number ?? ''}
      value={value}
      disabled={bag.disabled}
      autoFocus={autoFocus}
      tabIndex={autoFocus === undefined ? -1 : 0}
      onOpen={() => bag.open({ row: row.id, column: column.id })}
      onChange={(ledgerAccount) => bag.edit(row.id, { ledgerAccount })}
    />
  )
}
/**
 * Created once, so all cells share the same filter.
 */
const payingAccounts = accountsOfKind(2, 8)

/**
 * The ids are also the property names of a payment, and the table opens a new row by the id of its
 * amount column. Columns without an editor or an editable cell are only shown.
 */
export const paymentColumns: readonly Column[] = [
  { id: 'bookingDate', title: 'PAYMENTS_MASK.TABLE.COLUMNS.BOOKING_DATE', width: 110, cell: 'Date' },
  { id: 'datevDate', title: 'PAYMENTS_MASK.TABLE.COLUMNS.FINANCIAL_ACCOUNT_TRANSFER', width: 130, cell: 'Date' },
  {
    id: 'amount',
    title: 'PAYMENTS_MASK.TABLE.COLUMNS.ACCOUNT',
    width: 110,
    cell: { type: 'Number', minimumFractionDigits: 2, maximumFractionDigits: 2 },
    editor: 'number',
  },
  {
    id: 'ledgerAccount',
    title: 'PAYMENTS_MASK.TABLE.COLUMNS.LEDGER_ACCOUNT_NUMBER',
    width: 145,
    cell: AccountCell,
    EditableCell: AccountCell,
  },
  { id: 'text', title: 'PAYMENTS_MASK.TABLE.COLUMNS.NOTE', width: 250, editor: 'line' },
  { id: 'user', title: 'PAYMENTS_MASK.TABLE.COLUMNS.USER', width: 250, cell: PersonCell },
]

/** Moves the posting date to the end, so that phones show the amount and the account without scrolling. */
export const phoneColumns = paymentColumns.toSorted(
  (a, b) => Number(a.id === 'datevDate') - Number(b.id === 'datevDate'),
)
