import { articlePriceFields, useArticlePriceColumns } from '../../tables/articlePrices.ts'
import { defineList } from '../../tables/defineList.ts'
import { ArticleGroupCell } from './ArticleGroupCell.tsx'

export const list = defineList({
  entity: 'article',
  defaultSort: { field: 'creationDate', direction: 'DESCENDING' },
  rowRules: [{ when: { isShutDown: true }, look: 'isStruckThrough' }],
  fields: articlePriceFields,
  useColumns: useArticlePriceColumns,
  // biome-ignore format: one line per column
  columns: [
    { id: 'name', title: 'COMMON.ERP.SHORT_TEXT', width: 378, names: true, filter: 'Search', sortable: true, quickSearch: true },
    { id: 'number', title: 'FIELDS.number', width: 112, filter: 'Search', quickSearch: true },
    { id: 'articleKind', title: 'FIELDS.kind', width: 50, cell: 'ArticleKind' },
    { id: 'unit.name', title: 'FIELDS.unit', width: 98, filter: 'Search' },
    { id: 'longtext', title: 'FIELDS.longtext', width: 220, filter: 'Search', hidden: true },
    { id: 'entryPrice', title: 'FIELDS.ENTRY_PRICE', width: 130, cell: { type: 'Currency', hideUnit: true }, filter: 'Number', hidden: true, noFooterSum: true, group: 'FILTER.groups.purchase' },
    { id: 'manufacturerNumber', title: 'FIELDS.manufacturerNumber', width: 130, hidden: true, group: 'FILTER.groups.purchase' },
    { id: 'defaultSupplier.id', accessor: 'defaultSupplier.name', title: 'FIELDS.standardSupplierId', width: 130, filter: { type: 'Picker', entity: 'supplier', field: 'standardSupplierId' }, sortable: true, hidden: true, group: 'FILTER.groups.purchase' },
    { id: 'discountable', title: 'INPUTS.DISCOUNTABLE', width: 130, cell: 'Checkbox', hidden: true, group: 'FILTER.groups.sale' },
    { id: 'groupId', title: 'COMMON.GROUP', width: 150, cell: ArticleGroupCell, filter: { type: 'Picker', entity: 'articleGroup' }, hidden: true },
    { id: 'creationDate', title: 'COMMON.CREATED_ON', width: 120, cell: 'Date', filter: 'Date', sortable: true, hidden: true },
    { id: 'isShutDown', title: 'COMMON.CLOSED', width: 100, cell: 'Checkbox', filter: { type: 'ClosedStatus', closedTextKey: 'ARTICLE.CLOSED_STATUS.HIDE_CLOSED' }, hidden: true, groupable: false },
  ],
  card: { title: 'name', second: ['number', 'groupId'], above: 'unit.name' },
})
