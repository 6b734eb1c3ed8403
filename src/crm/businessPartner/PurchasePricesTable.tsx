import type { Column, ListCard } from '../../tables/columns.ts'
import { PriceListSection } from './PriceListSection.tsx'
import { DiscountCell, PriceCell } from './prices.tsx'

const columns: Column[] = [
  { id: 'articleNumber', title: 'MASK.ARTICLE', width: 250 },
  { id: 'validFromDate', title: 'MASK.VALID_FROM', cell: 'Date' },
  { id: 'listPrice', title: 'MASK.LIST_PRICE', cell: PriceCell, alignment: 'right' },
  { id: 'discount', title: 'MASK.DISCOUNT', cell: DiscountCell, alignment: 'right' },
  { id: 'purchasePrice', title: 'MASK.PURCHASE_PRICE_SHORT', cell: PriceCell, alignment: 'right' },
]
const card: ListCard = {
  title: 'articleNumber',
  second: ['validFromDate', 'listPrice'],
  above: 'purchasePrice',
  below: ['discount'],
}

export const PurchasePricesTable = () => (
  <PriceListSection title="MASK.PURCHASE_PRICES" list="purchasePriceList" columns={columns} card={card} />
)
