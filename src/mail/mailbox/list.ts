import { defineList } from '../../tables/defineList.ts'
import {
  MailboxContentContact,
  MailboxContentDate,
  MailboxContentProject,
  MailboxContentStatus,
  MailboxContentStatusChangeButton,
  MailboxContentText,
} from './cells.tsx'
import { mailboxContentFields } from './mailboxContent.ts'

/** The mails of one folder. Only the server determines their order. */
export const list = defineList({
  entity: 'mailboxContent',
  fields: mailboxContentFields,
  // biome-ignore format: one line per column
  columns: [
    { id: 'status', accessor: 'assignStatus', title: 'COMMON.STATUS', width: 30, cell: MailboxContentStatus, filter: { type: 'Picker', entity: 'mailAssignStatus', field: 'assignStatus' }, groupable: false },
    { id: 'title', title: 'COMMON.SUBJECT', width: 390, names: true, cell: 'Text', quickSearch: true, groupable: false },
    { id: 'from', title: 'MASK.SENDER', width: 126, groupable: false },
    { id: 'date', title: 'FIELDS.date', width: 84, cell: 'Date', filter: 'Date', groupable: false },
    { id: 'date2', accessor: 'date', title: 'COMMON.TIME', width: 56, cell: { type: 'Date', format: 'HH:mm' }, groupable: false },
    { id: 'body', title: 'COMMON.BODY', width: 168, cell: { type: 'Text', removeHtmlTags: true }, groupable: false },
    { id: 'contact', accessor: 'title', title: 'COMMON.CONTACT', width: 252, cell: MailboxContentContact, required: true, groupable: false },
    { id: 'project', accessor: 'title', title: 'COMMON.PROJECT', width: 252, cell: MailboxContentProject, groupable: false },
    { id: 'statusChangeField', accessor: 'assignStatus', title: '', width: 52, alignment: 'right', cell: MailboxContentStatusChangeButton, sticky: 'right', fixed: true, groupable: false },
  ],
  card: {
    title: 'title',
    second: ['from'],
    above: 'moment',
    below: ['status', 'statusChangeField'],
    content: 'text',
    extra: [
      { id: 'moment', accessor: 'date', title: '', width: 0, cell: MailboxContentDate },
      { id: 'text', accessor: 'body', title: '', width: 0, cell: MailboxContentText },
    ],
  },
})

/** For sent mails, the list shows the recipients instead of the sender. */
export const sentList: typeof list = {
  ...list,
  columns: list.columns.map((column) =>
    column.id === 'from' ? { ...column, accessor: 'to', title: 'MASK.TO' } : column,
  ),
}
