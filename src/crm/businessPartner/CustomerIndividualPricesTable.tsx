import { useMemo } from 'react'
import { useT } from '../../i18n/texts.ts'
import { PriceListSection } from './PriceListSection.tsx'
import { PriceCell } from './prices.tsx'

/** What only this customer pays. */
export function CustomerIndividualPricesTable() {
  const t = useT()
  const columns = useMemo(
    () => [
      { accessor: 'article.name', Header: t('MASK.ARTICLE'), width: 320 },
      { accessor: 'articleNumber', Header: t('MASK.ORDER_NUMBER'), width: 160 },
      { accessor: 'comment', Header: t('MASK.COMMENT'), width: 320 },
      { accessor: 'netPrice', Header: t('MASK.PRICE'), Cell: PriceCell, alignment: 'right' as const },
    ],
    [t],
  )
  return <PriceListSection title="MASK.CUSTOMIZED_PRICES" list="customerIndividualPriceList" columns={columns} />
}
