import { ChevronDown, ChevronUp } from 'lucide-react'
import { useState } from 'react'
import type { AnyShape } from '../../data/request.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { NoEntries } from '../../masks/fields/InlineTable.tsx'
import { MaskOverlayTable } from '../../masks/frame/MaskOverlayTable.tsx'
import { EntityPickerTab, EntityPickerTabBar } from '../../pickers/EntityPickerTabBar.tsx'
import type { CellProps, Column, TableRecord } from '../../tables/columns.ts'
import { PersonCell } from '../../tables/PersonCell.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import css from './InvoiceTabs.module.css'

interface Tab {
  label: TextKey
  /** The field of the invoice that contains the rows. */
  list: string
  fields: AnyShape
  columns: readonly Column[]
}

/** Shows two decimals, and nothing for 0. */
const AmountCell = ({ value }: CellProps<number | null>) => (value ? formatNumber(value, { minimum: 2 }) : null)
const amount = { cell: AmountCell, alignment: 'right' } as const
const figure = { alignment: 'right' } as const
/** Also shows 0, because a payment of 0 is still a payment. */
const PaidCell = ({ value }: CellProps<number | null>) => formatNumber(value, { minimum: 2 })
const narrow = (columns: readonly Column[]) => columns.map((column): Column => ({ width: 120, ...column }))
const named = { id: null, name: null }
const person = { id: null, displayName: null }

/** The bookings and payments of an invoice. */
const tabsOf: Record<'inboundInvoice' | 'ra', readonly Tab[]> = {
  inboundInvoice: [
    {
      label: 'COMMON.BOOKINGS',
      list: 'buchungen',
      fields: {
        id: null,
        valueNet: null,
        vat: null,
        vatAmount: null,
        proportionDM: null,
        taxKey: null,
        project: { ...named, number: null },
        contraAccount: null,
        note: null,
        costCenter: named,
        konto: { id: null, name: null, number: null },
      },
      columns: narrow([
        { id: 'valueNet', title: 'BOOKINGS_TABLE.COLUMNS.TOTAL_NET', ...amount },
        { id: 'vat', title: '%', ...figure },
        { id: 'vatAmount', title: 'BOOKINGS_TABLE.COLUMNS.TOTAL_VAT', ...amount },
        { id: 'proportionDM', title: 'BOOKINGS_TABLE.COLUMNS.TOTAL_GROSS', ...amount },
        { id: 'taxKey', title: 'BOOKINGS_TABLE.COLUMNS.TAX_KEY', ...figure },
        { id: 'costCenter.name', title: 'BOOKINGS_TABLE.COLUMNS.KST' },
        { id: 'konto.name', title: 'BOOKINGS_TABLE.COLUMNS.ACCOUNT_DESCRIPTION', width: 200 },
        { id: 'konto.number', title: 'BOOKINGS_TABLE.COLUMNS.COST_ACCOUNT' },
        { id: 'project.number', title: 'COMMON.PROJECTNUMBER' },
        { id: 'project.name', title: 'COMMON.PROJECT', width: 200 },
        { id: 'contraAccount', title: 'BOOKINGS_TABLE.COLUMNS.CONTRA_ACCOUNT' },
        { id: 'note', title: 'COMMON.NOTE', width: 200 },
      ]),
    },
    {
      label: 'COMMON.PAYMENTS',
      list: 'payments',
      fields: {
        id: null,
        bookingDate: null,
        datevDate: null,
        amount: null,
        ledgerAccountNumber: null,
        text: null,
        user: person,
      },
      columns: narrow([
        { id: 'bookingDate', title: 'PAYMENTS_TABLE.COLUMNS.BOOKING_DATE', cell: 'Date' },
        { id: 'datevDate', title: 'PAYMENTS_TABLE.COLUMNS.FINANCIAL_ACCOUNT_TRANSFER', cell: 'Date' },
        { id: 'amount', title: 'PAYMENTS_TABLE.COLUMNS.ACCOUNT', cell: PaidCell, alignment: 'right' },
        { id: 'ledgerAccountNumber', title: 'PAYMENTS_TABLE.COLUMNS.LEDGER_ACCOUNT_NUMBER' },
        { id: 'text', title: 'PAYMENTS_TABLE.COLUMNS.NOTE', width: 250 },
        { id: 'user', title: 'PAYMENTS_TABLE.COLUMNS.USER', width: 250, cell: PersonCell },
      ]),
    },
  ],
  ra: [
    {
      label: 'COMMON.BOOKINGS',
      list: 'splittings',
      fields: {
        id: null,
        netto: null,
        mwstSatz: null,
        mwstBetrag: null,
        anteilProzent: null,
        steuerschluessel: null,
        kostenstelleItem: named,
        konto: { id: null, name: null, number: null },
        note: null,
      },
      columns: narrow([
        { id: 'netto', title: 'OUTGOING_INVOICE_BOOKINGS_TABLE.COLUMNS.TOTAL_NET', ...amount },
        { id: 'mwstSatz', title: '%', ...figure },
        { id: 'mwstBetrag', title: 'OUTGOING_INVOICE_BOOKINGS_TABLE.COLUMNS.TOTAL_VAT', ...amount },
        { id: 'anteilProzent', title: 'OUTGOING_INVOICE_BOOKINGS_TABLE.COLUMNS.TOTAL_GROSS', ...amount },
        {
          id: 'steuerschluessel',
          title: 'OUTGOING_INVOICE_BOOKINGS_TABLE.COLUMNS.TAX_KEY',
          accessor: (line) => line.steuerschluessel || null,
          cell: 'Number',
        },
        { id: 'kostenstelleItem.name', title: 'OUTGOING_INVOICE_BOOKINGS_TABLE.COLUMNS.KST' },
        { id: 'konto.name', title: 'OUTGOING_INVOICE_BOOKINGS_TABLE.COLUMNS.ACCOUNT_DESCRIPTION', width: 200 },
        { id: 'konto.number', title: 'OUTGOING_INVOICE_BOOKINGS_TABLE.COLUMNS.COST_ACCOUNT' },
        { id: 'note', title: 'OUTGOING_INVOICE_BOOKINGS_TABLE.COLUMNS.NOTE', width: 200 },
      ]),
    },
    {
      label: 'COMMON.PAYMENTS',
      list: 'payments',
      fields: { id: null, note: null, ledgerAccount: { id: null, number: null }, createdByUser: person },
      columns: narrow([
        { id: 'ledgerAccount.number', title: 'OUTGOING_INVOICE_PAYMENTS_TABLE.COLUMNS.LEDGER_ACCOUNT_NUMBER' },
        { id: 'note', title: 'OUTGOING_INVOICE_PAYMENTS_TABLE.COLUMNS.NOTE', width: 250 },
        { id: 'createdByUser', title: 'OUTGOING_INVOICE_PAYMENTS_TABLE.COLUMNS.USER', width: 250, cell: PersonCell },
      ]),
    },
  ],
}

type Entity = keyof typeof tabsOf

/** Shows the bookings and payments of the selected invoice below the list. */
export const withInvoiceTabs =
  (entity: Entity) =>
  ([invoice, ...others]: readonly TableRecord[]) => ({
    areas: invoice && !others.length ? { bottom: { content: <InvoiceTabs entity={entity} id={invoice.id} /> } } : {},
  })

/** The selected tab of the collapsed area. It is none of them, so that a click on any tab opens the area. */
const CLOSED = -1

function InvoiceTabs({ entity, id }: { entity: Entity; id: number }) {
  const t = useT()
  const [place, setPlace] = useState(0)
  // On phones it would cover the invoices that the user wants to select next.
  const [isCollapsed, setCollapsed] = useState(!useIsScreenFrom('md'))
  const open = (place: number) => {
    setPlace(place)
    setCollapsed(false)
  }
  return (
    <section className={css.area} data-collapsed={isCollapsed ? '' : undefined}>
      <header className={css.head}>
        <IconButtonWithTooltip
          quiet
          icon={isCollapsed ? <ChevronUp size={18} /> : <ChevronDown size={18} />}
          aria-label={tabsOf[entity].map(({ label }) => t(label)).join(', ')}
          aria-expanded={!isCollapsed}
          onClick={() => setCollapsed(!isCollapsed)}
        />
        <EntityPickerTabBar value={isCollapsed ? CLOSED : place} onChange={open}>
          {tabsOf[entity].map(({ label }, index) => (
            <EntityPickerTab key={label} value={index}>
              {t(label)}
            </EntityPickerTab>
          ))}
        </EntityPickerTabBar>
      </header>
      {!isCollapsed && <InvoiceRows key={place} entity={entity} id={id} tab={tabsOf[entity][place]!} />}
    </section>
  )
}

function InvoiceRows({ entity, id, tab }: { entity: Entity; id: number; tab: Tab }) {
  const { data, pending } = useDataProvider(
    { untyped: true, live: true, entity, data: { id: null, [tab.list]: [tab.fields] }, filter: [{ id: { $eq: id } }] },
    1,
  )
  const rows = data[0]?.id === id ? (data[0][tab.list] ?? []) : []
  return (
    <div className={css.rows}>
      <MaskOverlayTable
        mode="client"
        columns={tab.columns}
        noRowsRenderer={<NoEntries />}
        data={rows}
        allItemsCount="rowsLength"
        pending={pending}
        selectableRows={false}
        resizableColumns
      />
    </div>
  )
}
