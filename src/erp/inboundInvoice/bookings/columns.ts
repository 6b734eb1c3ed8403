/*
 * Describes the columns of the booking table: title, width, and how each one is shown and edited.
 * Records use one picker component for both purposes, while texts and numbers name an editor. The
 * three totals at the end are sticky on the right. Of these, the VAT amount has no editor, but the
 * gross amount can be typed although it is also marked as calculated.
 */
import type { ComponentType } from 'react'
import { remToPx } from '../../../lib/dom.ts'
import type { Column } from '../../../tables/schema.ts'
import { AccountCell, type BookingCellProps, CostCenterCell, CostGroupCell, ProjectCell } from './bookingCells.tsx'

/**
 * Two fixed decimals keep the amounts of a column comparable: 5 is shown with two zeros after the
 * separator.
 */
const amount = { type: 'Number', minimumFractionDigits: 2, maximumFractionDigits: 2 } as const
/** The same control shows the record and chooses another. */
const pick = (cell: ComponentType<BookingCellProps>) => ({ cell, EditableCell: cell })
/**
 * Converts the width from rem to pixels. This happens once, when the module is loaded: at 16
 * pixels per rem, 9.4 becomes about 150.
 */
const column = (column: Column & { width: number }): Column => ({ ...column, width: remToPx(column.width) })

/** A line a column; the widths are in rem. What it comes to stays in sight. */
export const bookingColumns: readonly Column[] = [
  { id: 'konto', title: 'BOOKINGS_TABLE.COLUMNS.LEDGER_ACCOUNT', width: 9.4, ...pick(AccountCell) },
  { id: 'costCenter', title: 'BOOKINGS_TABLE.COLUMNS.COST_CENTER', width: 6.5, ...pick(CostCenterCell) },
  { id: 'project', title: 'BOOKINGS_TABLE.COLUMNS.PROJECT', width: 6, ...pick(ProjectCell) },
  { id: 'costGroup', title: 'BOOKINGS_TABLE.COLUMNS.COST_GROUP', width: 6.5, ...pick(CostGroupCell) },
  { id: 'note', title: 'BOOKINGS_TABLE.COLUMNS.NOTE', width: 6, editor: 'text' },
  { id: 'taxKey', title: 'BOOKINGS_TABLE.COLUMNS.TAX_KEY', width: 3.4, cell: 'Number', editor: 'number' },
  { id: 'vat', title: '%', width: 3.9, cell: amount, editor: 'number' },
  {
    id: 'valueNet',
    title: 'BOOKINGS_TABLE.COLUMNS.TOTAL_NET',
    width: 5.8,
    cell: amount,
    editor: 'number',
    sticky: 'right',
  },
  {
    id: 'vatAmount',
    title: 'BOOKINGS_TABLE.COLUMNS.TOTAL_VAT',
    width: 5.4,
    cell: amount,
    calculated: true,
    sticky: 'right',
  },
  {
    id: 'proportionDM',
    title: 'BOOKINGS_TABLE.COLUMNS.TOTAL_GROSS',
    width: 5.8,
    cell: amount,
    editor: 'number',
    calculated: true,
    sticky: 'right',
  },
].map((one) => column(one as Column & { width: number }))
