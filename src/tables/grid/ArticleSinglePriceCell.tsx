import { useT } from '../../i18n/texts.ts'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import type { CellProps, TableRecord } from '../columns.ts'
import { Amount, type AmountProps } from './Amount.tsx'
import css from './cells.module.css'

/** The price of an article in a price group. Bulk prices are shown as a small table in the tooltip. */
export function ArticleSinglePriceCell({ row, column, ...amount }: CellProps & AmountProps) {
  const t = useT()
  const article = row.original
  const { priceGroupId = 0 } = column.cellParams ?? {}
  if (!article.hasBulkPrices)
    return <Amount {...amount} value={singlePrice(article, priceGroupId)} cellParams={column.cellParams} />

  const scale = bulkPrices(article, priceGroupId)
  if (!scale.length) return null
  const table = (
    <table className={css.prices}>
      <tbody>
        <tr>
          <td>{t('COMMON.TIER')}</td>
          {scale.map(({ bulkPriceTierItem }, index) => (
            <td key={index}>{bulkPriceTierItem?.name}</td>
          ))}
        </tr>
        <tr>
          <td>{t('COMMON.PRICE')}</td>
          {scale.map(({ price }, index) => (
            <td key={index}>
              <Amount value={price} hideUnit />
            </td>
          ))}
        </tr>
      </tbody>
    </table>
  )
  return (
    <Tooltip title={table} placement="bottom">
      <span className={css.scale}>{t('COMMON.PRICE_SCALE')}</span>
    </Tooltip>
  )
}

/** The prices of the first groups are fields of the article, all others are in a list. */
function singlePrice(article: TableRecord, group: number) {
  const own = group <= 2 ? article[group ? `netPrice${group}` : 'netPrice'] : undefined
  const entries = listOf(article.articlePrices)
  const prices: TableRecord[] = entries.find(({ singlePriceList }) => singlePriceList)?.singlePriceList ?? []
  return own ?? prices.find(({ priceGroupId }) => priceGroupId === group)?.price ?? 0
}

/** A single entry can arrive without its list. */
const listOf = (entries: unknown) => [entries ?? []].flat() as TableRecord[]

const bulkPrices = ({ bulkPriceList }: TableRecord, group: number): TableRecord[] =>
  listOf(bulkPriceList)
    .filter(({ priceGroupId, sdObjMemberCode }) => priceGroupId === group && !sdObjMemberCode)
    .sort((a, b) => (a.bulkPriceTierItem?.edgeValue1 ?? 0) - (b.bulkPriceTierItem?.edgeValue1 ?? 0))
