import { travelReceiptState } from '../../data/travel.ts'
import { useLanguage } from '../../i18n/texts.ts'
import { enumerationText } from '../../pickers/enumerations.tsx'
import type { CellProps } from '../../tables/columns.ts'

export function TravelStatusCell({ row }: CellProps) {
  useLanguage()
  return enumerationText('travelReceiptStatus', travelReceiptState(row.original.travelExpenses))
}
