import type { Column, ListCard } from '../../tables/columns.ts'
import { PriceListSection } from './PriceListSection.tsx'
import { PriceCell } from './prices.tsx'

const columns: Column[] = [
  { id: 'article.name', title: 'MASK.ARTICLE', width: 320 },
  { id: 'articleNumber', title: 'MASK.ORDER_NUMBER', width: 160 },
  { id: 'comment', title: 'MASK.COMMENT', width: 320 },
  { id: 'netPrice', title: 'MASK.PRICE', cell: PriceCell, alignment: 'right' },
]
const card: ListCard = { title: 'article.name', second: ['articleNumber', 'comment'], above: 'netPrice' }

export const CustomerIndividualPricesTable = () => (
  <PriceListSection title="MASK.CUSTOMIZED_PRICES" list="customerIndividualPriceList" columns={columns} card={card} />
)
