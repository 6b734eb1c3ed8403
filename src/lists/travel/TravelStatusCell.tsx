import type { TravelReceiptState } from '../../data/enums.ts'
import { useLanguage } from '../../i18n/texts.ts'
import { enumerationText } from '../../pickers/enumerations.tsx'
import type { CellProps } from '../../tables/schema.ts'

/** A receipt goes the way of the report that it belongs to. */
export function TravelStatusCell({ row }: CellProps) {
  useLanguage()
  const { closedByuserid, insertionREDate } = row.original.travelExpenses ?? {}
  const state: TravelReceiptState = !closedByuserid ? 'parked' : insertionREDate ? 'booked' : 'closed'
  return enumerationText('travelReceiptStatus', state)
}
