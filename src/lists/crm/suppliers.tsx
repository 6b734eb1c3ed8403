import { defineList } from '../../tables/defineList.ts'

export const list = defineList({
  entity: 'supplier',
  defaultSort: { field: 'name', direction: 'ASCENDING' },
  rowRules: [{ when: { extinct: -1 }, look: 'isStruckThrough' }],
  // biome-ignore format: one line per column
  columns: [
    { id: 'name', title: 'COMMON.SHORT_NAME', width: 378, names: true, filter: 'Search', sortable: true, quickSearch: true },
    { id: 'city', title: 'COMMON.CITY', width: 140, filter: 'Search', sortable: true },
    { id: 'postalCode', title: 'COMMON.POSTAL_CODE', width: 60, filter: 'Search', sortable: true },
    { id: 'street', title: 'COMMON.STREET', width: 178, filter: 'Search', sortable: true },
    { id: 'phoneNumber', title: 'COMMON.TEL', width: 116, filter: 'Search', sortable: true },
    { id: 'isPrivateCustomer', title: 'COMMON.PRIVATE_PERSON', width: 92, cell: 'Checkbox', filter: 'Boolean', sortable: true },
    { id: 'groupId', accessor: 'group.name', title: 'COMMON.GROUP', width: 150, filter: { type: 'Picker', entity: 'supplierGroup' }, hidden: true, groupable: false },
    { id: 'mainContactId', accessor: 'mainContact.displayName', title: 'COMMON.MAIN_CONTACT', width: 150, hidden: true },
    { id: 'country', title: 'COMMON.STATE', width: 170, filter: 'Search', sortable: true, hidden: true },
    { id: 'number', title: 'COMMON.NUMBER', width: 150, filter: 'Search', sortable: true, quickSearch: true, hidden: true },
    { id: 'priceGroupId', accessor: 'priceGroup.name', title: 'COMMON.PRICE_GROUP', width: 170, sortable: true, hidden: true, group: 'COMMON.ERP_BOOKING' },
    { id: 'invoiceForm', title: 'COMMON.INVOICE_FORM', width: 150, cell: { type: 'Translated', keyPrefix: 'INVOICE_FORM' }, sortable: true, hidden: true, group: 'COMMON.ERP_BOOKING' },
    { id: 'tax', title: 'COMMON.TAX', width: 100, cell: { type: 'Translated', keyPrefix: 'BASE_DATA_TAX' }, sortable: true, hidden: true, group: 'COMMON.ERP_BOOKING' },
    { id: 'firmSign', title: 'COMMON.FIRM_SIGN', width: 100, filter: 'Search', sortable: true, hidden: true, group: 'COMMON.ERP_BOOKING' },
    { id: 'firstContactDate', title: 'COMMON.CREATED_ON', width: 120, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true, hidden: true, group: 'COMMON.MISC' },
    { id: 'firstContactPerson', title: 'COMMON.CREATED_BY', width: 170, filter: 'Search', sortable: true, hidden: true, group: 'COMMON.MISC' },
    { id: 'categoryAssignmentList.categoryId', accessor: 'categoryAssignmentList.categoryName', title: 'COMMON.CATEGORY_plural', width: 170, cell: { type: 'ArrayCell', separator: ' | ', accessorKey: 'categoryAssignmentList.categoryName' }, filter: { type: 'Picker', entity: 'categoryAssignment' }, hidden: true, groupable: false, group: 'COMMON.MISC' },
    { id: 'locked', title: 'COMMON.LOCKED', width: 150, cell: 'Checkbox', filter: 'BooleanNumber', sortable: true, hidden: true },
    { id: 'extinct', title: 'SUPPLIER.EXTINCT', width: 150, cell: 'Checkbox', filter: { type: 'ClosedStatus', closedTextKey: 'SUPPLIER.CLOSED_STATUS.HIDE_CLOSED' }, hidden: true, groupable: false },
  ],
  card: {
    icon: 'name1',
    title: 'name',
    second: ['number', 'groupId'],
    extra: [{ id: 'name1', accessor: 'name', title: '', width: 0, cell: 'UserIcon' }],
  },
})
