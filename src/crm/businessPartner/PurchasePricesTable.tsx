import { useMemo } from 'react'
import { useT } from '../../i18n/texts.ts'
import { DateCell } from '../../tables/grid/cells.tsx'
import { PriceListSection } from './PriceListSection.tsx'
import { DiscountCell, PriceCell } from './prices.tsx'

/** What a supplier charges for his articles. */
export function PurchasePricesTable() {
  const t = useT()
  const columns = useMemo(
    () => [
      { accessor: 'articleNumber', Header: t('MASK.ARTICLE'), width: 250 },
      { accessor: 'validFromDate', Header: t('MASK.VALID_FROM'), Cell: DateCell },
      { accessor: 'listPrice', Header: t('MASK.LIST_PRICE'), Cell: PriceCell, alignment: 'right' as const },
      { accessor: 'discount', Header: t('MASK.DISCOUNT'), Cell: DiscountCell, alignment: 'right' as const },
      {
        accessor: 'purchasePrice',
        Header: t('MASK.PURCHASE_PRICE_SHORT'),
        Cell: PriceCell,
        alignment: 'right' as const,
      },
    ],
    [t],
  )
  return <PriceListSection title="MASK.PURCHASE_PRICES" list="purchasePriceList" columns={columns} />
}
