import { usePermissions } from '../../data/permissions.ts'
import { useEmailActions } from '../../masks/email/emailActions.tsx'
import { defineList } from '../../tables/defineList.ts'
import { useOpenMask } from '../../ui/screens/openMask.tsx'
import { ownerCard } from '../ownerCard.ts'
import { AttachmentCell, EmailDirectionCell, EmailKindCell, EmailStatusCell } from './mailCells.tsx'

export const list = defineList({
  entity: 'eMail',
  defaultSort: { field: 'date', direction: 'DESCENDING' },
  keepsPlace: true,
  fields: { kind: null, saveSendMailJob: { id: null, errorMessages: null, jobState: null } },
  useActions: ({ selected: [mail] }) =>
    useEmailActions({
      id: mail?.id,
      onOpenMask: useOpenMask(),
      hasRight: usePermissions().untypedPermissions('eMail').canAdd(),
      outbound: mail?.kind === 'AUSGEHEND',
    }),
  // No preview for several mails, because they have no common content.
  useView: (selected) => (selected.length > 1 ? { areas: { right: undefined } } : {}),
  // biome-ignore format: one line per column
  columns: [
    { id: 'saveSendMailJob', accessor: 'saveSendMailJob.id', title: '', width: 40, cell: EmailStatusCell, groupable: false, sticky: 'left' },
    { id: 'attachmentList.id', title: 'FIELDS.attachment', width: 40, cell: AttachmentCell, groupable: false, sticky: 'left' },
    { id: 'date', title: 'FIELDS.date', width: 118, cell: { type: 'Date', format: 'dd.MM.yyyy HH:mm' }, filter: 'Date' },
    { id: 'subject', title: 'FIELDS.subject', width: 378, names: true, filter: 'Search', quickSearch: true, groupable: false },
    { id: 'businessPartner.data.id', accessor: 'businessPartner.data.name', title: 'FIELDS.businessPartner', width: 280, filter: { type: 'Picker', entity: 'businessPartner', field: 'businessPartnerId' }, group: 'FILTER.groups.businessPartner' },
    { id: 'kind', title: 'FIELDS.kind', width: 116, cell: EmailKindCell, filter: 'EmailKind' },
    { id: 'contact.id', accessor: 'contact.displayName', title: 'FIELDS.contact', width: 154, filter: { type: 'Picker', entity: 'contact', field: 'contactId' }, group: 'FILTER.groups.businessPartner' },
    { id: 'user.id', accessor: 'user.displayName', title: 'FIELDS.creator', width: 147, cell: 'Person', filter: { type: 'Picker', entity: 'user', field: 'userId' } },
    { id: 'user.departmentName', title: 'FIELDS.team', width: 98, filter: 'Search' },
    { id: 'from', title: 'COMMON.FROM', width: 196, filter: 'Search' },
    { id: 'topicMarkList.name', title: 'FIELDS.category', width: 180, cell: 'ArrayCell', hidden: true, groupable: false },
    { id: 'businessPartner.data.number', title: 'FIELDS.businessPartnerNumber', width: 180, filter: 'Number', hidden: true, group: 'FILTER.groups.businessPartner' },
    { id: 'businessPartner.data.group.name', title: 'FIELDS.group', width: 230, hidden: true, groupable: false, group: 'FILTER.groups.businessPartner' },
    { id: 'project.id', accessor: 'project.name', title: 'FIELDS.project', width: 250, filter: { type: 'Picker', entity: 'project', field: 'projectId' }, hidden: true, group: 'FILTER.groups.project' },
    { id: 'project.number', title: 'FIELDS.projectNumber', width: 150, filter: 'Search', hidden: true, group: 'FILTER.groups.project' },
    { id: 'project.parentProject.name', title: 'FIELDS.parentProject', width: 250, hidden: true, group: 'FILTER.groups.project' },
    { id: 'project.parentProject.number', title: 'FIELDS.parentProjectNumber', width: 150, hidden: true, group: 'FILTER.groups.project' },
    { id: 'date2', accessor: 'date', title: 'FIELDS.year', width: 90, cell: { type: 'Date', format: 'yyyy' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
    { id: 'date3', accessor: 'date', title: 'FIELDS.month', width: 90, cell: { type: 'Date', format: 'MMMM' }, hidden: true, groupable: false, group: 'FILTER.groups.time' },
    { id: 'bodyHtml', title: 'FIELDS.body', width: 200, cell: { type: 'Text', removeHtmlTags: true }, hidden: true, groupable: false },
  ],
  card: ownerCard({
    title: 'subject',
    above: 'date',
    below: ['files', 'direction'],
    extra: [
      // The value is only the id. The cell reads the files from the record, because a value cannot be a list.
      { id: 'files', accessor: 'id', title: '', width: 0, cell: AttachmentCell },
      { id: 'direction', accessor: 'kind', title: '', width: 0, cell: EmailDirectionCell },
    ],
  }),
})
