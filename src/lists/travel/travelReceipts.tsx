import { defineList } from '../../tables/defineList.ts'
import { AttachmentCell } from '../mail/mailCells.tsx'
import { TravelStatusCell } from './TravelStatusCell.tsx'

export const list = defineList({
  entity: 'travelReceipts',
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  rowRules: [
    { when: { 'travelExpenses.closedByuserid': true }, look: 'isShade1' },
    {
      when: { 'travelExpenses.closedByuserid': true, 'travelExpenses.insertionREDate': true },
      look: 'isStruckThrough',
    },
  ],
  // biome-ignore format: one line per column
  columns: [
    { id: 'file.id', title: '', width: 40, cell: AttachmentCell, sortable: true, groupable: false },
    { id: 'date', title: 'INPUTS.DOCUMENT_DATE', width: 120, cell: 'Date', filter: 'Date', sortable: true },
    { id: 'description', title: 'INPUTS.DESCRIPTION', width: 336, names: true, filter: 'Search', sortable: true, quickSearch: true },
    { id: 'expenditure', title: 'COMMON.GROSS', width: 112, cell: { type: 'Currency', currencyField: 'currency.name', hideUnit: false }, filter: 'Number', sortable: true },
    { id: 'travelExpenses.businessPartner.data.id', accessor: 'travelExpenses.businessPartner.data.name', title: 'COMMON.SUBMITTER', width: 196, filter: { type: 'Picker', entity: 'businessPartner' }, sortable: true },
    { id: 'receiptKind.id', accessor: 'receiptKind.name', title: 'COMMON.DOCUMENT_TYPE', width: 126, sortable: true },
    { id: 'paymentMethod.id', accessor: 'paymentMethod.name', title: 'COMMON.PAYMENT_KIND', width: 126, sortable: true, group: 'COMMON.ORGA' },
    { id: 'travelExpenses.closedByuserid', title: 'COMMON.STATUS', width: 80, cell: TravelStatusCell, filter: 'TravelReceiptStatus', sortable: true, groupable: false },
    { id: '123', accessor: 'date', title: 'COMMON.MONTH', width: 60, cell: { type: 'Date', format: 'MM.yy' }, sortable: true, groupable: false },
    { id: 'receiptKindTravelCost.id', accessor: 'receiptKindTravelCost.name', title: 'COMMON.RECEIPT_KIND_TRAVEL_COSTS', width: 150, sortable: true, hidden: true },
    { id: 'project.id', accessor: 'project.name', title: 'COMMON.PROJECT', width: 150, filter: { type: 'Picker', entity: 'project' }, sortable: true, hidden: true, group: 'COMMON.PROJECT' },
    { id: 'project.number', title: 'COMMON.PROJECTNUMBER', width: 150, filter: 'Search', sortable: true, hidden: true, group: 'COMMON.PROJECT' },
    { id: 'travelExpenses.travelStart', title: 'COMMON.TRAVEL_START', width: 150, cell: 'Date', filter: 'Date', sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'travelExpenses.travelEnd', title: 'COMMON.TRAVEL_END', width: 150, cell: 'Date', filter: 'Date', sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'travelExpenses.user.id', accessor: 'travelExpenses.user.displayName', title: 'COMMON.CAPTURER', width: 150, sortable: true, hidden: true, group: 'COMMON.ORGA' },
  ],
  card: {
    title: 'description',
    second: ['travelExpenses.closedByuserid', 'paymentMethod.id'],
    above: 'expenditure',
    below: ['date'],
  },
})
