/*
 * Describes the table and the card of 'visitationReport' records, latest start time first. The
 * card is built by ownerCard from the topic and the start time, both named by column id.
 */
import { defineList } from '../../tables/defineList.ts'
import { ownerCard } from '../ownerCard.ts'

/**
 * Partner, contact, person and project are picker columns: the id is the path of the key, the
 * accessor the name to show, and field the name the filter uses. For example, user.id shows
 * user.displayName and filters by userId. Changing an accessor therefore alters the text in the
 * cell but not what is filtered. The partner's number and the project's number are plain text
 * searches in columns of their own. Both project columns start hidden and share one group.
 */
export const list = defineList({
  entity: 'visitationReport',
  defaultSort: { field: 'startTime', direction: 'DESCENDING' },
  // biome-ignore format: one line per column
  columns: [
    { id: 'startTime', title: 'COMMON.STARTDATE', width: 84, cell: 'Date', filter: 'Date', sortable: true },
    { id: 'topic', title: 'COMMON.TOPIC', width: 378, names: true, filter: 'Search', groupable: false },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'COMMON.BUSINESS_PARTNER', width: 280, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, sortable: true },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'COMMON.CONTACT', width: 154, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, sortable: true },
    { id: 'user.id', accessor: 'user.displayName', title: 'COMMON.PERSON', width: 150, cell: 'Person', filter: { type: 'Picker', entity: 'user', field: 'userId' }, sortable: true },
    { id: 'businessPartner.data.number', title: 'COMMON.BUSINESSPARTNERNUMBER', width: 98, filter: 'Search', sortable: true },
    { id: 'project.id', accessor: 'project.name', title: 'COMMON.PROJECT', width: 150, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, sortable: true, hidden: true, groupable: false, group: 'COMMON.PROJECT' },
    { id: 'project.number', title: 'COMMON.PROJECTNUMBER', width: 150, filter: 'Search', sortable: true, hidden: true, groupable: false, group: 'COMMON.PROJECT' },
  ],
  card: ownerCard({ title: 'topic', above: 'startTime' }),
})
