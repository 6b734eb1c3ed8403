/*
 * Provides the cells in which a position gets its ledger account, cost account or cost center. One
 * hook turns the cell into picker props and writes the choice to the field named by the column's
 * id, while each cell takes the record to display from its own field of the row.
 */
import type { AnyRecord } from '../../data/request.ts'
import type { CellProps } from '../../tables/columns.ts'
import { CostCenterPickerCell, LedgerAccountPickerCell, revenueLedgerAccountFilter } from '../pickerCells.tsx'
import { usePositionsContext } from './PositionsContext.ts'
import { isText } from './positionKinds.ts'

/** The position stores only the number of the account; the server adds the record. A choice is sent at once. */
function useAccount({ value, row, column, isOpen }: CellProps) {
  const { actions, disabled } = usePositionsContext()
  return {
    // A cleared account is stored as 0, which is shown as an empty text.
    label: () => (value ? String(value) : ''),
    onChange: (record: AnyRecord | null) => {
      // Choosing record number 4400 in the column `costAccount` edits `{ costAccount: 4400 }`.
      actions.edit(row.original.key, { [column.id]: record?.number ?? 0 })
      actions.leave()
    },
    disabled: disabled || isText(row.original),
    tabIndex: isOpen ? 0 : -1,
  }
}

export const LedgerAccountCell = (cell: CellProps) => (
  <LedgerAccountPickerCell
    {...useAccount(cell)}
    value={cell.row.original.ledgerAccount}
    overridePrefilter={revenueLedgerAccountFilter}
  />
)
export const CostAccountCell = (cell: CellProps) => (
  <LedgerAccountPickerCell {...useAccount(cell)} value={cell.row.original.costAccountEntity} />
)
export const CostCenterCell = (cell: CellProps) => (
  <CostCenterPickerCell {...useAccount(cell)} value={cell.row.original.costCenter1} />
)
