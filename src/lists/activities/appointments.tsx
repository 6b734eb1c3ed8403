import { useMemo } from 'react'
import { baseFilters } from '../../data/baseFilters.ts'
import { fixWholeDayAppointmentDates, formatDateTime } from '../../i18n/dates.ts'
import type { CellProps } from '../../tables/columns.ts'
import { defineList } from '../../tables/defineList.ts'
import type { TableInputs } from '../../tables/grid/types.ts'
import { ownerCard } from '../ownerCard.ts'
import { useAppointmentEmail } from './useAppointmentEmail.ts'

/** The server stores the day after the last one as the end of whole-day appointments. Corrects this, also in groups. */
const withLastDays = (rows: TableInputs['data']): TableInputs['data'] =>
  rows.map((row) =>
    row?.subRows ? { ...row, subRows: withLastDays(row.subRows) } : row && fixWholeDayAppointmentDates(row),
  )
const StartTimeCell = ({ value, row }: CellProps) => !row.original.isWholeDay && formatDateTime(value, 'HH:mm')

const useLastDays = (rows: TableInputs['data']) => useMemo(() => withLastDays(rows), [rows])

export const list = defineList({
  entity: 'appointment',
  defaultSort: { field: 'startDate', direction: 'DESCENDING' },
  prefilter: baseFilters.appointment,
  useRows: useLastDays,
  useActions: useAppointmentEmail,
  fields: { isWholeDay: null, fromAbsolute: null, toAbsolute: null },
  // biome-ignore format: one line per column
  columns: [
    { id: 'startDate', title: 'FIELDS.start_task', width: 84, cell: 'Date', filter: 'Date', sticky: 'left' },
    { id: 'title', title: 'FIELDS.subject', width: 378, names: true, filter: 'Search', quickSearch: true },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'FIELDS.businessPartner', width: 280, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, group: 'FILTER.groups.businessPartner' },
    { id: 'endDate', title: 'FIELDS.end_appointment', width: 84, cell: 'Date', filter: 'Date' },
    { id: 'appointmentAttendeeList.user.id', accessor: 'appointmentAttendeeList.user.displayName', title: 'COMMON.PARTICIPANT', width: 112, cell: { type: 'Avatars', accessorKey: 'appointmentAttendeeList.user.displayName' }, groupable: false },
    { id: 'user.id', accessor: 'user.displayName', title: 'COMMON.PERSON', width: 150, cell: 'Person', filter: { type: 'Picker', entity: 'user', field: 'userId' } },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'FIELDS.contact', width: 150, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, group: 'FILTER.groups.businessPartner' },
    { id: 'user.departmentName', title: 'FIELDS.team', width: 180, filter: 'Search', hidden: true },
    { id: 'appointmentState.name', title: 'FIELDS.status', width: 90, filter: 'Search', hidden: true },
    { id: 'topicMarkList.name', title: 'FIELDS.category', width: 200, cell: 'ArrayCell', hidden: true, groupable: false },
    { id: 'startDate2', accessor: 'startDate', title: 'FIELDS.duration', width: 120, cell: { type: 'Date', spanEnd: 'endDate', format: 'DIFF' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
    { id: 'startDate3', accessor: 'startDate', title: 'FIELDS.period', width: 200, cell: { type: 'Date', spanEnd: 'endDate' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
    { id: 'businessPartner.data.number', title: 'FIELDS.businessPartnerNumber', width: 180, filter: 'Search', hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'note', title: 'FIELDS.note', width: 350, cell: { type: 'Text', removeHtmlTags: true }, filter: 'Search', hidden: true, groupable: false },
    { id: 'businessPartner.data.group.name', title: 'FIELDS.group', width: 120, hidden: true, groupable: false, group: 'FILTER.groups.businessPartner' },
    { id: 'businessPartner.data.country', title: 'FIELDS.country', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'businessPartner.data.postalCode', title: 'FIELDS.postalCode', width: 80, filter: 'Search', hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'project.parentProject.name', title: 'FIELDS.parentProject', width: 120, hidden: true, groupable: false, group: 'FILTER.groups.project' },
    { id: 'project.parentProject.number', title: 'FIELDS.parentProjectNumber', width: 80, hidden: true, groupable: false, group: 'FILTER.groups.project' },
    // Hidden, only for filtering: the page of a project links to this list.
    { id: 'project.id', accessor: 'project.name', title: 'FIELDS.project', width: 240, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, fixed: true, groupable: false, group: 'FILTER.groups.project' },
    { id: 'project.name', title: 'FIELDS.project', width: 240, hidden: true, groupable: false, group: 'FILTER.groups.project' },
    { id: 'project.number', title: 'FIELDS.projectNumber', width: 80, hidden: true, groupable: false, group: 'FILTER.groups.project' },
    { id: 'startDate4', accessor: 'startDate', title: 'FIELDS.year', width: 90, cell: { type: 'Date', format: 'yyyy' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
    { id: 'startDate5', accessor: 'startDate', title: 'FIELDS.month', width: 90, cell: { type: 'Date', format: 'MMMM' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
    { id: 'timeRequiredH', accessor: 'amountProjectPlaning', title: ['FIELDS.requiredTime', { context: 'h' }], width: 90, cell: { type: 'Time', convertTo: 'hours' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
    { id: 'timeRequiredD', accessor: 'amountProjectPlaning', title: ['FIELDS.requiredTime', { context: 'd' }], width: 90, cell: { type: 'Time', convertTo: 'days' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
    { id: 'appointmentAttendeeList.ressource.id', accessor: 'appointmentAttendeeList.ressource.displayName', title: 'COMMON.RESSOURCES', width: 150, cell: 'ArrayCell', hidden: true, groupable: false },
  ],
  card: ownerCard({
    title: 'title',
    above: 'day',
    below: ['time'],
    extra: [
      { id: 'day', accessor: 'startDate', title: '', width: 0, cell: { type: 'Date', format: 'ccc dd.MM.yy' } },
      { id: 'time', accessor: 'startDate', title: '', width: 0, cell: StartTimeCell },
    ],
  }),
})
