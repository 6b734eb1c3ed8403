import { useMemo } from 'react'
import { useDataProvider } from '../data/useDataProvider.ts'
import type { Column } from './columns.ts'

/** The fields of an article that the cells of price groups read. */
export const articlePriceFields = {
  netPrice: null,
  netPrice2: null,
  netPrice3: null,
  articlePrices: { singlePriceList: [{ id: null, price: null, priceGroupId: null }] },
  hasBulkPrices: null,
  bulkPriceList: [
    {
      id: null,
      sdObjMemberCode: null,
      price: null,
      priceGroupId: null,
      bulkPriceTierItem: { id: null, name: null, edgeValue1: null, edgeValue2: null },
    },
  ],
} as const

/** One column with the article's price for each price group of the company. */
export function useArticlePriceColumns(): readonly Column[] {
  const { data: groups } = useDataProvider({ entity: 'priceGroup', data: { id: null, name: null } })
  return useMemo(
    () =>
      groups.flatMap((group): Column[] =>
        group
          ? [
              {
                id: `priceGroup-${group.id}`,
                accessor: 'id',
                title: group.name,
                group: 'FILTER.groups.sale',
                width: 120,
                alignment: 'right',
                cell: { type: 'ArticleSinglePrice', hideUnit: true, priceGroupId: group.id },
                groupable: false,
                hidden: true,
              },
            ]
          : [],
      ),
    [groups],
  )
}
