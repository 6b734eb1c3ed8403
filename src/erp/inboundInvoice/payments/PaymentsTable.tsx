/*
 * Shows the payments of the invoice in an editable grid and lets the user add, edit and remove
 * them. Additions and edits replace the form's payments list and wait there for the save, while
 * removing a stored payment goes to the server after a confirmation. Cells reach the edit and open
 * callbacks through a context, whose value must stay stable to spare them needless renders.
 */
import { useCallback, useMemo, useState } from 'react'
import { useWatch } from 'react-hook-form'
import { useUser } from '../../../core/user.tsx'
import type { AnyRecord } from '../../../data/request.ts'
import { formatDateTime } from '../../../i18n/dates.ts'
import { formatNumber } from '../../../i18n/numbers.ts'
import { useT } from '../../../i18n/texts.ts'
import { useIsScreenFrom } from '../../../lib/dom.ts'
import { useLatest } from '../../../lib/useLatest.ts'
import { useMaskController } from '../../../masks/fields/binding.tsx'
import { withMaskLock } from '../../../masks/frame/withMaskLock.tsx'
import { isNewEntry, NEW_ENTRY } from '../../../masks/record/recordLists.ts'
import { createTable } from '../../../tables/grid/table.ts'
import { useTableValue } from '../../../tables/grid/useTable.tsx'
import { ActionIconButton, RemoveButton } from '../../../ui/buttons/iconButtons.tsx'
import { useConfirmDelete } from '../../../ui/layers/deleteDialog.ts'
import { CollapsibleSection } from '../../../ui/look/CollapsibleSection.tsx'
import { EditableGrid, type OpenCell } from '../../grid/EditableGrid.tsx'
import { PaymentsContext, paymentColumns, phoneColumns } from './paymentColumns.tsx'
import css from './payments.module.css'
import { sumOfPayments, useChangePayments } from './payments.ts'

/** The payments so far. New and changed ones are saved with the form, deleted ones at once. */
export const PaymentsTable = withMaskLock(({ disabled = false }: { disabled?: boolean }) => {
  const t = useT()
  const user = useUser()
  const isWide = useIsScreenFrom('sm')
  const confirmDelete = useConfirmDelete()
  const invoiceId: number = useWatch({ name: 'id' })
  const changeStored = useChangePayments(invoiceId)
  const { value, onChange } = useMaskController({ name: 'payments' }).field
  // The shared constant keeps the same identity while there is no value, so the memo below is not
  // recalculated on each render.
  const payments: AnyRecord[] = value ?? noPayments
  // Stored ids are numbers and new ones are strings, so the grid gets a string key for both.
  // Selection and edits compare ids in that form as well.
  const rows = useMemo(() => payments.map((payment) => ({ ...payment, key: String(payment.id) })), [payments])
  // The initializer runs once, so the table and its selection outlive renders.
  const [table] = useState(() => createTable())
  const [open, setOpen] = useState<OpenCell>()
  const selectedRowIds = useTableValue(({ state }) => state.selectedRowIds, table)
  // Looks the selection up in the current list, so the id of a removed row no longer counts.
  const selected = payments.filter(({ id }) => selectedRowIds[String(id)])

  // Opening a cell also makes its row the only selected one. Closing leaves the selection as it
  // is.
  const openCell = useCallback(
    (cell: OpenCell | undefined) => {
      if (cell) table.setSelectedRows([cell.row])
      setOpen(cell)
    },
    [table],
  )
  // Lets the edit callback read the newest list without depending on it. With a captured list, a
  // later edit could overwrite an earlier one.
  const latest = useLatest({ payments, onChange })
  const edit = useCallback(
    (row: string, values: AnyRecord) => {
      const { payments, onChange } = latest.current
      onChange(payments.map((payment) => (String(payment.id) === row ? { ...payment, ...values } : payment)))
    },
    [latest],
  )
  const add = () => {
    // The numbers behind the prefix of the unsaved rows.
    const taken = payments.filter(isNewEntry).map(({ id }) => Number(id.slice(NEW_ENTRY.length)))
    // The length alone could repeat an id. With two stored rows the first new one gets 2; if a
    // stored row is then deleted, the length is 2 again, but the taken 2 raises the next number to
    // 3.
    const id = `${NEW_ENTRY}${Math.max(payments.length, ...taken.map((number) => number + 1))}`
    const by = { id: user?.benutzerCode, displayName: user?.displayName }
    onChange([...payments, { id, bookingDate: new Date().toISOString(), amount: 0, text: '', datevDate: '', user: by }])
    // Takes the user straight to the amount of the new row.
    openCell({ row: id, column: 'amount' })
  }
  const remove = async ({ id, amount, bookingDate }: AnyRecord) => {
    // The server does not know an unsaved row, so it just leaves the form, without a question.
    if (isNewEntry({ id })) return onChange(payments.filter((other) => other.id !== id))
    const payment = { amount: formatNumber(amount ?? 0), date: formatDateTime(bookingDate, 'DATE_SIMPLE_4YEAR') }
    if (await confirmDelete({ description: t('ALERTS.DELETE.PAYMENT', payment) })) await changeStored({ delete: [id] })
  }
  // A new object on each render would make every cell that reads the context render again.
  const bag = useMemo(() => ({ disabled, edit, open: openCell }), [disabled, edit, openCell])
  return (
    <CollapsibleSection
      defaultOpen
      title={t('COMMON.PAYMENTS')}
      headerBar={
        !disabled && (
          <>
            <ActionIconButton action="add" onClick={add} />
            {selected.length === 1 && <RemoveButton onClick={() => void remove(selected[0]!)} />}
          </>
        )
      }
    >
      <PaymentsContext value={bag}>
        <div className={css.table}>
          <EditableGrid
            table={table}
            columns={isWide ? paymentColumns : phoneColumns}
            rows={rows}
            disabled={disabled}
            open={open}
            onOpen={openCell}
            onEdit={edit}
            onAddRow={add}
            footer={payments.length ? { amount: formatNumber(sumOfPayments(payments)) } : undefined}
            singleLine
            fitContentHeight
          />
        </div>
      </PaymentsContext>
    </CollapsibleSection>
  )
})

const noPayments: AnyRecord[] = []
