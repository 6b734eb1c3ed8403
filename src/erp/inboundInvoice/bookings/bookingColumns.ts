import type { ComponentType } from 'react'
import { remToPx } from '../../../lib/dom.ts'
import type { Column } from '../../../tables/columns.ts'
import {
  AccountCell,
  type BookingCellProps,
  BookingCostCenterCell,
  CostGroupCell,
  ProjectCell,
} from './bookingCells.tsx'

const amount = { type: 'Number', minimumFractionDigits: 2, maximumFractionDigits: 2 } as const
/** The same component shows and edits the value. */
const pick = (cell: ComponentType<BookingCellProps>) => ({ cell, EditableCell: cell })
const column = (column: Column & { width: number }): Column => ({ ...column, width: remToPx(column.width) })

/**
 * Widths are in rem. The columns of rate and amounts are sticky; beside them, the first three columns fit into the form
 * on a screen of 1440 pixels.
 */
export const bookingColumns: readonly Column[] = [
  { id: 'konto', title: 'BOOKINGS_TABLE.COLUMNS.LEDGER_ACCOUNT', width: 9.4, ...pick(AccountCell) },
  { id: 'costCenter', title: 'BOOKINGS_TABLE.COLUMNS.COST_CENTER', width: 8.2, ...pick(BookingCostCenterCell) },
  { id: 'project', title: 'BOOKINGS_TABLE.COLUMNS.PROJECT', width: 5.2, ...pick(ProjectCell) },
  { id: 'costGroup', title: 'BOOKINGS_TABLE.COLUMNS.COST_GROUP', width: 6.2, ...pick(CostGroupCell) },
  { id: 'note', title: 'BOOKINGS_TABLE.COLUMNS.NOTE', width: 5.2, editor: 'line', names: true },
  {
    id: 'taxKey',
    title: 'BOOKINGS_TABLE.COLUMNS.TAX_KEY',
    width: 7.3,
    cell: 'Number',
    editor: 'number',
  },
  { id: 'vat', title: '%', width: 3.9, cell: amount, editor: 'number', typedUnit: () => '%', sticky: 'right' },
  {
    id: 'valueNet',
    title: 'BOOKINGS_TABLE.COLUMNS.TOTAL_NET',
    width: 7,
    cell: amount,
    editor: 'number',
    sticky: 'right',
  },
  {
    id: 'vatAmount',
    title: 'BOOKINGS_TABLE.COLUMNS.TOTAL_VAT',
    width: 6.2,
    cell: amount,
    calculated: true,
    sticky: 'right',
  },
  {
    id: 'proportionDM',
    title: 'BOOKINGS_TABLE.COLUMNS.TOTAL_GROSS',
    width: 7,
    cell: amount,
    editor: 'number',
    calculated: true,
    sticky: 'right',
  },
].map((one) => column(one as Column & { width: number }))

const byWeight = ['konto', 'proportionDM', 'valueNet', 'vat', 'costCenter']
/** Phones only show the first columns without scrolling, so the most important ones come first. */
export const phoneColumns = [
  ...byWeight.flatMap((id) => bookingColumns.filter((column) => column.id === id)),
  ...bookingColumns.filter(({ id }) => !byWeight.includes(id)),
].map(({ sticky: _, ...column }): Column => column)
