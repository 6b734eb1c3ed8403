import { articlePriceFields } from '../../tables/articlePrices.ts'
import { defineList } from '../../tables/defineList.ts'
import { articlePositionFields } from './bom.ts'

/** The articles that can be added to a document. */
export const articles = defineList({
  entity: 'article',
  defaultSort: { field: 'name', direction: 'ASCENDING' },
  fields: { ...articlePriceFields, ...articlePositionFields },
  rowRules: [{ when: { isShutDown: true }, look: 'isStruckThrough' }],
  // biome-ignore format: one line for each column
  columns: [
    { id: 'name', title: 'COMMON.ERP.SHORT_TEXT', width: 150, names: true, filter: 'Search', sortable: true, quickSearch: true },
    { id: 'articleKind', title: 'FIELDS.kind', width: 50, cell: 'ArticleKind' },
    { id: 'unit.name', title: 'FIELDS.unit', width: 130, filter: 'Search' },
    { id: 'longtext', title: 'FIELDS.longtext', width: 220, filter: 'Search', hidden: true },
    { id: 'number', title: 'FIELDS.number', width: 120, filter: 'Search', quickSearch: true, hidden: true },
    { id: 'isOutsideService', title: 'FIELDS.isOutsideService', width: 130, cell: 'Checkbox', filter: 'Boolean', hidden: true, group: 'FILTER.groups.diverse' },
    { id: 'hideInShop', title: 'FIELDS.hideInShop', width: 130, cell: 'Checkbox', filter: 'Boolean', hidden: true, group: 'FILTER.groups.diverse' },
    { id: 'isRentalArticle', title: 'FIELDS.isRentalArticle', width: 130, cell: 'Checkbox', filter: 'Boolean', hidden: true, group: 'FILTER.groups.diverse' },
    { id: 'entryPrice', title: 'FIELDS.entryPrice', width: 130, cell: { type: 'Currency', hideUnit: true }, filter: 'Number', hidden: true, group: 'FILTER.groups.purchase' },
    { id: 'manufacturerNumber', title: 'FIELDS.manufacturerNumber', width: 130, hidden: true, group: 'FILTER.groups.purchase' },
    { id: 'standardSupplierId', title: 'FIELDS.standardSupplierId', width: 130, filter: 'Search', hidden: true, group: 'FILTER.groups.purchase' },
    { id: 'ledgerAccountNumberEu', title: 'FIELDS.ledgerAccountNumberEu', width: 130, filter: 'Search', hidden: true, group: 'FILTER.groups.financalAccounting' },
    { id: 'ledgerAccountNumberNonEu', title: 'FIELDS.ledgerAccountNumberNonEu', width: 130, filter: 'Search', hidden: true, group: 'FILTER.groups.financalAccounting' },
    { id: 'costAccountNonEu', title: 'FIELDS.costAccountNonEu', width: 130, filter: 'Search', hidden: true, group: 'FILTER.groups.financalAccounting' },
    { id: 'costAccountEu', title: 'FIELDS.costAccountEu', width: 130, filter: 'Search', hidden: true, group: 'FILTER.groups.financalAccounting' },
    { id: 'stockValueFifo', title: 'FIELDS.stockValueFifo', width: 130, hidden: true, group: 'FILTER.groups.storage' },
    { id: 'reportingStock', title: 'FIELDS.reportingStock', width: 130, filter: 'Number', hidden: true, group: 'FILTER.groups.storage' },
    { id: 'minimumStock', title: 'FIELDS.minimumStock', width: 130, filter: 'Number', hidden: true, group: 'FILTER.groups.storage' },
    { id: 'discountable', title: 'INPUTS.DISCOUNTABLE', width: 130, cell: 'Checkbox', filter: 'Boolean', hidden: true, group: 'FILTER.groups.sale' },
    { id: 'groupId', accessor: 'articleGroup.name', title: 'FIELDS.group', width: 130, filter: { type: 'Picker', entity: 'articleGroup' }, sortable: true, groupable: false, hidden: true },
    { id: 'isShutDown', title: 'COMMON.SHUT_DOWN', width: 150, cell: 'Checkbox', filter: { type: 'Boolean', primary: true }, sortable: true, hidden: true },
    { id: 'internalText', title: 'COMMON.ERP.INTERNAL_TEXT', width: 300, hidden: true },
    { id: 'manufacturer.id', accessor: 'manufacturer.name', title: 'COMMON.ERP.MANUFACTURER', width: 150, filter: { type: 'Picker', entity: 'supplier', field: 'manufacturerId' }, sortable: true, hidden: true, group: 'FILTER.groups.purchase' },
    { id: 'landOfOrigin', title: 'COMMON.COUNTRY_OF_ORIGIN', width: 150, filter: 'Search', sortable: true, hidden: true, group: 'FILTER.groups.diverse' },
    { id: 'customsTariffNumber', title: 'COMMON.CUSTOMS_TARIFF_NUMBER', width: 150, filter: 'Search', sortable: true, hidden: true, group: 'FILTER.groups.diverse' },
    { id: 'ean', title: 'COMMON.EAN_GTIN', width: 150, filter: 'Search', sortable: true, hidden: true, group: 'FILTER.groups.diverse' },
    { id: 'weight', title: 'COMMON.ERP.WEIGHT_SINGLE', width: 150, cell: { type: 'Currency', hideUnit: true }, filter: 'Number', sortable: true, hidden: true, noFooterSum: true, group: 'FILTER.groups.diverse' },
  ],
})
