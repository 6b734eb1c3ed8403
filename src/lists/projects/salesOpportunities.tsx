import { salesOpportunityStatuses } from '../../data/enums.ts'
import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'
import { OpportunityGroupFilter } from './OpportunityGroupFilter.tsx'
import { ProgressCell, RatedValueCell, TendencyCell } from './opportunityCells.tsx'

export const list = defineList({
  entity: 'salesOpportunities',
  quickFilters: OpportunityGroupFilter,
  defaultSort: { field: 'dateCreated', direction: 'DESCENDING' },
  rowRules: salesOpportunityStatuses
    .filter((status) => status !== 'ACTIVE')
    .map((status) => ({ when: { status }, look: 'isStruckThrough' })),
  sums: true,
  fields: { currency: { name: null } },
  // biome-ignore format: one line per column
  columns: [
    { id: 'dateCreated', title: 'COMMON.CREATED_DATE', width: 84, cell: 'Date', filter: { type: 'Date', primary: true }, sortable: true },
    { id: 'name', title: 'INPUTS.DESCRIPTION', width: 336, names: true, filter: 'Search', sortable: true, quickSearch: true, groupable: false },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'COMMON.BUSINESSPARTNER', width: 252, filter: { type: 'Picker', entity: 'customer' }, sortable: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'value', title: 'COMMON.EXPECTED_SALES', width: 182, cell: { type: 'Currency', currencyField: 'currency.name', hideUnit: false }, filter: 'Number', sortable: true, groupable: false, group: 'COMMON.EVALUATION' },
    { id: 'orderValue', title: 'COMMON.RATED', width: 116, cell: RatedValueCell, alignment: 'right', filter: 'Number', sortable: true, groupable: false, group: 'COMMON.EVALUATION' },
    { id: 'status', title: 'COMMON.STATUS', width: 92, cell: { type: 'Enumeration', of: 'salesOpportunityStatus' }, filter: 'SalesOpportunitiesStatusPicker', sortable: true },
    { id: 'tendency', title: 'COMMON.TENDENCY', width: 70, cell: TendencyCell, sortable: true, group: 'COMMON.EVALUATION' },
    { id: 'probabilityPercent', title: 'COMMON.EVALUATION', width: 86, cell: ProgressCell, sortable: true, groupable: false, group: 'COMMON.EVALUATION' },
    { id: 'dateNextReview', title: 'COMMON.NEXT_REVIEW', width: 124, cell: 'Date', filter: 'Date', sortable: true, group: 'COMMON.EVALUATION' },
    { id: 'user2.id', accessor: 'user2.shortName', title: 'INPUTS.RESPONSIBLE_PERSON_2', width: 84, filter: { type: 'Picker', entity: 'user', field: 'user2Id' }, sortable: true },
    { id: 'decisionDate', title: 'COMMON.DECISION_DATE', width: 100, cell: 'Date', filter: 'Date', sortable: true, hidden: true, group: 'COMMON.EVALUATION' },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'COMMON.CONTACT', width: 140, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'businessPartner.data.number', title: 'COMMON.BUSINESSPARTNERNUMBER', width: 150, filter: 'Search', sortable: true, hidden: true, group: 'COMMON.BUSINESSPARTNER' },
    { id: 'groupId', accessor: 'group.name', title: 'COMMON.GROUP', width: 100, filter: { type: 'SalesOpportunitiesGroupPicker', entity: 'salesOppertunityGroup' }, sortable: true, hidden: true },
    { id: 'user.id', accessor: 'user.shortName', title: 'INPUTS.RESPONSIBLE_PERSON', width: 150, filter: { type: 'Picker', entity: 'user', field: 'userId' }, hidden: true },
    { id: 'project.id', accessor: 'project.name', title: 'COMMON.PROJECT', width: 150, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, group: 'COMMON.PROJECT' },
  ],
  card: ownerCard(
    {
      title: 'name',
      second: ['result', 'businessPartner.data.id'],
      above: 'value',
      below: ['dateCreated'],
      // biome-ignore format: one line per column
      extra: [
        { id: 'result', accessor: 'status', title: '', width: 0, cell: { type: 'Enumeration', of: 'salesOpportunityStatus', unless: 'ACTIVE' } },
      ],
    },
    'user2',
  ),
})
