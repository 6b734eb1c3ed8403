import { defineList } from '../../tables/defineList.ts'

export const list = defineList({
  entity: 'project',
  defaultSort: { field: 'startDateOuter', direction: 'DESCENDING' },
  rowRules: [{ when: { 'projectStatus.closedStatus': -1 }, look: 'isStruckThrough' }],
  // biome-ignore format: one line per column
  columns: [
    { id: 'name', title: 'COMMON.NAME', width: 378, names: true, filter: 'Search', sortable: true, quickSearch: true },
    { id: 'number', title: 'COMMON.NUMBER', width: 84, filter: 'Search', sortable: true, quickSearch: true },
    { id: 'customer.id', accessor: 'customer.name', title: 'COMMON.CUSTOMER', width: 280, filter: { type: 'Picker', primary: true, entity: 'customer' }, sortable: true },
    { id: 'startDateOuter', title: 'COMMON.PROJECT_START', width: 108, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true, group: 'COMMON.APPOINTMENTS' },
    { id: 'endDateOuter', title: 'COMMON.PROJECT_END', width: 108, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true, group: 'COMMON.APPOINTMENTS' },
    { id: 'budget', title: 'COMMON.BUDGET', width: 150, cell: { type: 'Currency', hideUnit: false }, filter: 'Number', sortable: true, hidden: true },
    { id: 'supplier.id', accessor: 'supplier.name', title: 'COMMON.SUPPLIER', width: 200, filter: { type: 'Picker', primary: true, entity: 'supplier' }, sortable: true, hidden: true },
    { id: 'note', title: 'COMMON.NOTE', width: 250, hidden: true, groupable: false },
    { id: 'projectKind.id', accessor: 'projectKind.name', title: 'COMMON.KIND', width: 160, filter: { type: 'Picker', entity: 'lookUp', lookupType: 'PROJEKT_TYPE' }, sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'parentProject.id', accessor: 'parentProject.name', title: 'COMMON.PARENT_PROJECT', width: 260, filter: { type: 'Picker', entity: 'project' }, sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'costCenter.id', accessor: 'costCenter.name', title: 'COMMON.COST_CENTER', width: 160, filter: { type: 'Picker', entity: 'costCenter' }, sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'groupId', accessor: 'group.name', title: 'COMMON.GROUP', width: 160, filter: { type: 'Picker', entity: 'projectGroup' }, sortable: true, hidden: true },
    { id: 'documentDirectory', title: 'COMMON.PROJECT_DIRECTORY', width: 450, filter: 'Search', sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'projectStatus.id', accessor: 'projectStatus.name', title: 'COMMON.STATUS', width: 160, filter: { type: 'Picker', entity: 'lookUp', lookupType: 'PROJEKT_STATI' }, sortable: true, hidden: true, group: 'COMMON.ORGA' },
    { id: 'startDateInner', title: 'COMMON.EVENT_START', width: 160, cell: 'Date', filter: 'Date', sortable: true, hidden: true, group: 'COMMON.APPOINTMENTS' },
    { id: 'endDateInner', title: 'COMMON.EVENT_END', width: 160, cell: 'Date', filter: 'Date', sortable: true, hidden: true, group: 'COMMON.APPOINTMENTS' },
    { id: 'customerContact.id', accessor: 'customerContact.displayName', title: 'FIELDS.contact', width: 150, filter: { type: 'Picker', entity: 'contact', field: 'customerContactId' }, hidden: true },
    { id: 'supplierContact.id', accessor: 'supplierContact.displayName', title: 'COMMON.SUPPLIER_CONTACT', width: 150, filter: { type: 'Picker', entity: 'contact', field: 'supplierContactId' }, hidden: true },
    { id: 'categoryAssignmentList.categoryId', accessor: 'categoryAssignmentList.categoryName', title: 'COMMON.CATEGORY_plural', width: 170, cell: { type: 'ArrayCell', separator: ' | ', accessorKey: 'categoryAssignmentList.categoryName' }, filter: { type: 'Picker', entity: 'categoryAssignment' }, hidden: true, groupable: false, group: 'COMMON.MISC' },
    { id: 'projectStatus.closedStatus', title: 'PROJECT.CLOSED', width: 150, cell: 'Checkbox', filter: { type: 'ClosedStatus', closedTextKey: 'PROJECT.CLOSED_STATUS.HIDE_CLOSED' }, hidden: true, groupable: false },
    { id: 'internalProjectManager.id', accessor: 'internalProjectManager.displayName', title: 'COMMON.PROJECT_MANAGER_INTERNAL', width: 150, filter: { type: 'Picker', entity: 'user', field: 'internalProjectManagerId' }, sortable: true, hidden: true },
  ],
  card: {
    icon: 'name1',
    title: 'name',
    second: ['number', 'customer.id'],
    above: 'startDateOuter',
    extra: [{ id: 'name1', accessor: 'name', title: '', width: 0, cell: 'UserIcon' }],
  },
})
