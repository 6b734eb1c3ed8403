/*
 * Shows the bookings in a collapsible section, with a bar of actions above the grid and the totals
 * below it. `useBookings` holds the rows and all actions; the grid only reports what the user does
 * and gets new rows back. Cells with pickers reach the same actions through `BookingsContext`. The
 * draft supplies the busy state and the refusals, which are turned into messages for each row.
 * Leaving a cell sends its value, since the blur event bubbles up to the element around the grid.
 */
import { useMemo, useState } from 'react'
import { useWatch } from 'react-hook-form'
import { SettingsCatalogue } from '../../../core/settings/catalogue.ts'
import { useDataProvider } from '../../../data/useDataProvider.ts'
import { formatNumber } from '../../../i18n/numbers.ts'
import { useT } from '../../../i18n/texts.ts'
import { useIsScreenFrom } from '../../../lib/dom.ts'
import { useFieldOfTab } from '../../../masks/frame/MaskTabContext.tsx'
import { withMaskLock } from '../../../masks/frame/withMaskLock.tsx'
import { TableSettingsOverlay, useTableBorders } from '../../../tables/view/TableSettingsOverlay.tsx'
import { namedAction } from '../../../ui/buttons/actions.ts'
import { IconButtonWithTooltip } from '../../../ui/buttons/IconButtonWithTooltip.tsx'
import { RemoveButton } from '../../../ui/buttons/iconButtons.tsx'
import { CollapsibleSection } from '../../../ui/look/CollapsibleSection.tsx'
import { SettingsIcon } from '../../../ui/look/icons.tsx'
import { useDraftValue } from '../../document/DraftContext.tsx'
import { refusalText, rowsFieldOf } from '../../document/saving.ts'
import { EditableGrid } from '../../grid/EditableGrid.tsx'
import type { RowRules } from '../../grid/EditableRow.tsx'
import { useColumnLayout } from '../../positions/usePositionLayout.ts'
import { HIGHEST_VAT } from '../invoiceOperations.ts'
import { BookingsContext } from './BookingsContext.ts'
import css from './BookingsSection.module.css'
import { bookingColumns, phoneColumns } from './bookingColumns.ts'
import { CurrencyConversionNote } from './CurrencyConversionNote.tsx'
import { useBookings } from './useBookings.ts'

/** The booking lines of the invoice as an editable table. */
export const BookingsSection = withMaskLock(({ disabled = false }: { disabled?: boolean }) => {
  const t = useT()
  // The standard account is `undefined` until it is loaded, and again whenever the supplier has
  // none.
  const { table, bookings, rows, newKey, selected, open, actions } = useBookings(useStandardAccount(), disabled)
  const busy = useDraftValue(({ busy }) => busy)
  const refusals = useDraftValue(({ refusals }) => refusals)
  useFieldOfTab(rowsFieldOf('inboundInvoice'))
  // Called on phones, too, although its result is not used there, because hooks must run in the
  // same order on each render.
  const layout = useColumnLayout(SettingsCatalogue.incomingInvoicePositionsColumn(), bookingColumns)
  // Phones get the fixed order of `phoneColumns`, and their columns cannot be arranged.
  const isPhone = !useIsScreenFrom('sm')
  const lines = useTableBorders('INCOMING_INVOICE').value
  // Only the empty row gets the extra class. The object stays the same until `newKey` changes.
  const rules = useMemo<RowRules>(() => ({ className: ({ key }) => (key === newKey ? css.new : undefined) }), [newKey])
  // A new object on each render would make every cell that reads the context render again.
  const bag = useMemo(() => ({ ...actions, newKey, disabled }), [actions, newKey, disabled])
  // The overlay is only mounted while this is set, so it starts afresh each time it is opened.
  const [hasSettings, setSettings] = useState(false)

  // Missing amounts count as 0, and so would an `Unreadable`, by its `valueOf`.
  const sum = (field: 'valueNet' | 'vatAmount') => bookings.reduce((total, line) => total + (line[field] ?? 0), 0)
  // The gross total is net plus VAT and not a sum over the gross column. For example, lines with
  // 100 and 50 net, of which only the first has a VAT amount, 19, give 150, 19 and 169.
  const [net, vat] = [sum('valueNet'), sum('vatAmount')]
  // Gives the message for a row, or `undefined` if it was not refused. A VAT rate that is too high
  // is no problem by itself here; it only selects a clearer text for a row that was refused.
  const problemOf = (row: string) => {
    const refusal = refusals?.get(row)
    if (!refusal) return undefined
    // If no booking has this key, the comparison with `undefined` is false, and the general text
    // is used.
    const isTooHigh = bookings.find(({ key }) => key === row)?.vat > HIGHEST_VAT
    // Names the limit that the rate must stay below: if the highest rate were 99, the text would
    // say 100.
    if (isTooHigh) return t('ERROR.TOO_BIG_NUMBER', { value: HIGHEST_VAT + 1 })
    return refusalText(refusal, 'inboundInvoice')
  }
  // The empty row must stay last, so it can neither be moved nor be the target of a move. Typing
  // in the grid opens that row. The button in the bar removes the selected rows, the menu of a row
  // only that row; both go through `actions.remove` with a list of keys.
  return (
    <CollapsibleSection
      defaultOpen
      title={t('MASK.BOOKINGS')}
      headerBar={
        <div className={css.bar}>
          <CurrencyConversionNote />
          {!disabled && (
            <RemoveButton
              disabled={!selected.length}
              disableReason={undefined}
              onClick={() => actions.remove(selected.map(({ key }) => key))}
            />
          )}
          <IconButtonWithTooltip
            quiet
            icon={<SettingsIcon size={20} />}
            tooltip={t('COMMON.SETTINGS')}
            onClick={() => setSettings(true)}
          />
          {hasSettings && (
            <TableSettingsOverlay
              settingsKey="INCOMING_INVOICE"
              entityType="inboundInvoice"
              close={() => setSettings(false)}
            />
          )}
        </div>
      }
    >
      <BookingsContext value={bag}>
        {/* Sends each value when the user leaves its cell, because the server calculates the others from it. */}
        <div className={css.table} onBlur={actions.leave}>
          <EditableGrid
            table={table}
            {...(isPhone ? { columns: phoneColumns, arrangeable: false } : layout)}
            rows={rows}
            rules={rules}
            disabled={disabled}
            open={open}
            onOpen={actions.open}
            onType={() => actions.open({ row: newKey })}
            onEdit={actions.edit}
            busy={busy}
            problemOf={problemOf}
            canMove={(row, target) => row.key !== newKey && target.key !== newKey}
            onMove={actions.move}
            rowMenu={({ key }) => [namedAction('remove', { onClick: () => actions.remove([key]) }, t)]}
            footer={{
              valueNet: formatNumber(net),
              vatAmount: formatNumber(vat),
              proportionDM: formatNumber(net + vat),
            }}
            lines={lines}
            singleLine
            fitContentHeight
          />
        </div>
      </BookingsContext>
    </CollapsibleSection>
  )
})

/** The supplier's standard account. */
function useStandardAccount() {
  // `compute` narrows the subscription to the account number, so other changes of the supplier do
  // not render the section again.
  const number = useWatch({ name: 'supplier', compute: (supplier) => supplier?.standardAccount })
  // The supplier only carries the number of the account, so the record with its tax key is looked
  // up by it. Without a number there is nothing to filter by, and the request is skipped.
  const { data } = useDataProvider(
    {
      entity: 'ledgerAccount',
      data: { id: null, name: null, number: null, taxKey: null },
      filter: [{ number: { $eq: number } }],
      skip: !number,
    },
    1,
  )
  // While the new account loads, `data` still holds that of the previous supplier.
  return (number && data.find((account) => account?.number === number)) || undefined
}
