/*
 * Tests the logic behind the mailbox page without rendering or a server: preselecting and changing
 * contact and project, the folder tree and its visibility, the filters and the messages for a
 * failed link. The functions are called directly with small plain objects, and the fixtures at the
 * top are shared by several tests, so a change to one can affect tests further down.
 */
import { expect, test } from 'vitest'
import { HttpError } from '../../core/http.ts'
import { applyMailboxFolderVisibility, type Mailbox } from '../../data/mailboxFolders.ts'
import { FilterType } from '../../tables/filters/filterTypes.ts'
import { decodeListSettings, encodeListSettings } from '../../tables/listSettings.ts'
import { chooseContact, chooseProject, followMails, pickDefaultAssignment } from './choices.ts'
import { readMailboxContentFilters, withUnassignedOnly } from './filters.ts'
import { buildFolderTree, type FolderTreeNode, firstFolder, toggleFolder } from './folders.ts'
import { textOfRefusal } from './linkMailbox.ts'
import type { MailboxContent } from './mailboxContent.ts'

/**
 * The __typename tells customers, suppliers and colleagues apart, since all three have the id 1.
 */
const company = { __typename: 'Kunde', id: 1, name: 'Muster GmbH' }
const supplier = { __typename: 'Lieferant', id: 1, name: 'Teile AG' }
const colleague = { __typename: 'Benutzer', id: 1 }
const project = { id: 5, name: 'Halle 3', customer: company }
/**
 * Contains only the fields that the tested functions read, hence the cast through unknown. The
 * argument overrides the empty suggestions.
 */
const mail = (more: object) =>
  ({ id: 'a', possibleSenders: [], possibleProjects: [], ...more }) as unknown as MailboxContent

// Each row has a name, the suggestions, and the expected contact and project. With two senders and
// one project, the project is chosen but its customer is not, because the senders already leave
// the contact open.
test.each([
  ['the only sender', { possibleSenders: [company] }, company, null],
  ['no contact if there are two senders', { possibleSenders: [company, supplier] }, null, null],
  ['no colleague', { possibleSenders: [colleague] }, null, null],
  ['the customer of the only project', { possibleProjects: [project] }, company, project],
  [
    'no contact if there are two senders and one project',
    { possibleSenders: [company, supplier], possibleProjects: [project] },
    null,
    project,
  ],
  ['no project if there are two', { possibleProjects: [project, { id: 6 }] }, null, null],
])('preselects %s', (_, suggestions, contact, chosen) => {
  expect(pickDefaultAssignment(mail(suggestions))).toEqual({ contact, project: chosen })
})

test('keeps the choice for a listed mail when the suggestions change', () => {
  const chosen = { a: { contact: supplier, project: null } }
  // The only suggested sender would give the company as the default, but the stored supplier
  // stays. The null entry in the list is skipped.
  expect(followMails(chosen, [mail({ possibleSenders: [company] }), null])).toEqual(chosen)
  // A mail that is no longer listed loses its choice.
  expect(followMails(chosen, [])).toEqual({})
  expect(chooseProject({ contact: null, project: null }, project).contact).toBe(company)
  expect(chooseProject({ contact: supplier, project: null }, project).contact).toBe(supplier)
})

// The project belongs to the customer with id 1. A customer with id 2 drops it, while a contact
// person is judged by the company behind them, which here is the same customer.
test.each([
  ['another customer', { ...company, id: 2 }, null],
  ['a contact of the same customer', { __typename: 'Ansprechpartner', businessPartner: { data: company } }, project],
  ['a supplier', supplier, project],
  ['nobody', null, project],
])('a mail from %s keeps the project only if it can be theirs', (_, contact, kept) => {
  // The new contact replaces the old one in each case, even if it is null. Only the project
  // depends on who it is.
  expect(chooseContact({ contact: company, project }, contact)).toEqual({ contact, project: kept })
})

const folder = (id: string, folderType: string, parentId = '') =>
  ({ id, name: id, folderType, parentId, unreadItemsCount: 0 }) as const
/**
 * A mailbox as it is before applyMailboxFolderVisibility has added isVisible to its folders.
 */
const loaded = (id: string, ...folders: ReturnType<typeof folder>[]) => ({
  id,
  mailboxPrimaryAddress: `${id}@muster.example`,
  loadErrorType: null,
  loadErrorMessage: null,
  folder: folders,
})
/**
 * The order matters: sub comes before its parent, so the tree cannot depend on parents being
 * listed first, and inbox is the first of three folders of type INBOX. The parent of lost does not
 * exist.
 */
const office = loaded(
  'office',
  folder('sub', 'NORMAL', 'inbox'),
  folder('inbox', 'INBOX'),
  folder('deep', 'INBOX', 'sub'),
  folder('drafts', 'DRAFTS'),
  folder('lost', 'INBOX', 'gone'),
)

test('builds the tree of folders, and hiding one resets those below it', () => {
  const [mailbox] = applyMailboxFolderVisibility([office], { office: { drafts: true } }) as [Mailbox]
  // Writes each node as its id, its visibility and then its children, so that a whole tree fits in
  // one comparison.
  const names = (nodes: FolderTreeNode[]): unknown[] =>
    nodes.map(({ folder, children }) => [folder.id, folder.isVisible, ...names(children)])
  // Hidden folders such as sub stay in this tree, because buildFolderTree does not look at
  // isVisible. The folder lost is left out for want of a parent, and drafts is absent although its
  // stored setting is true.
  expect(names(buildFolderTree(mailbox.folder!))).toEqual([['inbox', true, ['sub', false, ['deep', true]]]])

  const stored = { office: { sub: true, deep: false, lost: false }, other: { inbox: false } }
  // Taken from the mailbox with visibility applied, because toggleFolder inverts the isVisible of
  // the folder it is given.
  const inbox = mailbox.folder!.find(({ id }) => id === 'inbox')!
  // Starting from inbox, toggleFolder collects sub and then deep, so their stored settings go. The
  // setting of lost stays because it is not below inbox, and inbox turns from true to false.
  expect(toggleFolder(mailbox, inbox, stored)).toEqual({
    office: { inbox: false, lost: false },
    other: { inbox: false },
  })
})

test('opens the first inbox of all mailboxes, or the first folder', () => {
  const shown = (...mailboxes: ReturnType<typeof loaded>[]) => applyMailboxFolderVisibility(mailboxes, {})
  const archive = loaded('archive', folder('old', 'NORMAL'))
  // The archive comes first but has no inbox, so the one in the second mailbox wins.
  expect(firstFolder(shown(archive, office))).toEqual({ mailbox: 'office', folder: 'inbox' })
  // A mailbox without folders contributes nothing, and without any inbox the first folder is used.
  expect(firstFolder(shown(loaded('empty'), archive))).toEqual({ mailbox: 'archive', folder: 'old' })
  expect(firstFolder([])).toBeNull()
})

test('sends the filters as arguments, and a visit starts with unassigned mails', () => {
  const status = (id: string) => ({ id: 'status', value: { filterType: FilterType.Picker, value: [{ id }] } })
  const date = { filterType: FilterType.Date, value: { startDate: '2026-03-01', endDate: null } }
  // One option in the filter stands for three statuses on the server. The result also has the key
  // refused, but toEqual ignores keys that are undefined.
  expect(readMailboxContentFilters([status('ALREADY_ASSIGNED'), { id: 'date', value: date }])).toEqual({
    startDate: '2026-03-01',
    endDate: null,
    filterStatus: ['ALREADY_ASSIGNED', 'ASSIGNED_TO_OBJECT', 'ASSIGNED_TO_OBJECT_AND_MAIL'],
  })
  const unreadable = { id: 'status', value: { filterType: FilterType.Unknown, value: 'x' } }
  expect(readMailboxContentFilters([unreadable]).refused).toBe('status')
  const settings = encodeListSettings({
    filter: [
      { id: 'status', value: [{ id: 'ITEM_IGNORED' }] },
      { id: 'date', value: { startDate: 'today' } },
    ],
  })
  // The old status filter is replaced and the new one goes to the end, while the date filter is
  // kept. The name of the status is a translated text, so only its id is compared.
  expect(decodeListSettings(withUnassignedOnly(settings))?.filter).toEqual([
    { id: 'date', value: { startDate: 'today' } },
    { id: 'status', value: [expect.objectContaining({ id: 'NOT_YET_ASSIGNED' })] },
  ])
})

// The message may be a JSON string or the detail of an object. An error that is not an HttpError
// gets the default text.
test.each([
  [new HttpError(400, '"SMTP configuration error"'), 'CONFIGURATION_ERROR'],
  [new HttpError(500, ''), 'CONFIGURATION_ERROR'],
  [
    new HttpError(400, '{"detail":"Mailbox with this address has already been linked for this user"}'),
    'ALREADY_LINKED',
  ],
  [new HttpError(400, '{"detail":"Something else"}'), 'DEFAULT'],
  [new TypeError('Failed to fetch'), 'DEFAULT'],
])('the message for a mailbox that could not be linked: %s', (error, text) => {
  // The type matters: for a manual link, an HttpError without a readable message counts as a
  // configuration error, while for a Microsoft account it would give the default text.
  expect(textOfRefusal(error, 'manual')).toBe(`LINK_MAILBOX.ERROR.${text}`)
})
