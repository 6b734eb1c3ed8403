// Linked mailboxes with unassigned mails and the server's suggestions for their senders.
import { failingSender, slowSender } from '../senders.ts'
import type { Row, Store } from '../store.ts'
import type { Kit } from './kit.ts'
import * as texts from './texts.ts'

const folders: [id: string, name: string, type: string, parent: string][] = [
  ['inbox', 'Posteingang', 'INBOX', ''],
  ['projekte', 'Projekte', 'NORMAL', 'inbox'],
  ['sent', 'Gesendete Elemente', 'SENT_ITEMS', ''],
  ['drafts', 'Entwürfe', 'DRAFTS', ''],
  ['trash', 'Gelöschte Elemente', 'DELETED', ''],
]
export const mailboxes = [
  { id: 'einkauf', mailboxPrimaryAddress: 'einkauf@musterwerk.example' },
  { id: 'service', mailboxPrimaryAddress: 'service@musterwerk.example' },
  {
    id: 'alt',
    mailboxPrimaryAddress: 'archiv@musterwerk.example',
    loadErrorType: 'AUTH_ERROR',
    loadErrorMessage: 'Das Kennwort des Postfachs ist abgelaufen.',
  },
]

const newFolders = () =>
  folders.map(([id, name, folderType, parentId], index) => ({
    __typename: 'MailboxFolder',
    id,
    name,
    folderType,
    parentId,
    index,
  }))

/** Links a mailbox. Returns an error if it is already linked or its servers refuse the login. */
export function linkMailbox(address: string, { password, smtpHost, imapHost }: Row, store: Store) {
  if (store.all('mailbox').some(({ mailboxPrimaryAddress }) => mailboxPrimaryAddress === address))
    return { detail: 'Mailbox with this address has already been linked for this user' }
  if (password === 'falsch' || !smtpHost || !imapHost) return 'SMTP configuration error'
  store.put('mailbox', { id: address, mailboxPrimaryAddress: address, mailboxType: 'IMAP', folder: newFolders() })
  return undefined
}

/** Special mails by their position from the end: one is empty, one is plain text, one is very long. */
const odd: Record<number, Row | undefined> = {
  4: { title: '', body: '', from: '' },
  5: { title: 'Nur Text', body: 'Guten Tag,\n\ndie Antwort bitte an Anna <anna@kunde.example>.\n\nGr\u00fc\u00dfe' },
  6: {
    title: 'Protokoll mit 4 MB',
    body: `<table>${`<tr><td>${'Messwert '.repeat(20)}</td></tr>`.repeat(21_000)}</table>`,
  },
}

export function seedMailboxes({ later, put, workingHours, get, pointing, customers }: Kit) {
  put(
    'mailbox',
    mailboxes.map((mailbox) => ({
      mailboxType: 'IMAP',
      ...mailbox,
      folder: mailbox.id === 'alt' ? [] : newFolders(),
    })),
  )
  put(
    'mailboxConfiguration',
    [
      'demo@musterwerk.example',
      ...mailboxes.map((mailbox) => mailbox.mailboxPrimaryAddress),
      slowSender,
      failingSender,
    ].map((smtpAddress, index) => ({ id: String(index + 1), benutzerCode: 1, smtpAddress, serviceId: smtpAddress })),
  )

  later('mailboxContent', (r) =>
    ['einkauf/inbox', 'einkauf/projekte', 'einkauf/sent', 'service/inbox', 'service/sent'].flatMap((folder) =>
      workingHours(r, folder.endsWith('inbox') ? 70 : 12, 40).map((date, index, { length }): Row => {
        const code = r.int(1, customers)
        const customer = get('customer', code)!
        const people = pointing('contact', 'geschaeftspartnerCode', code).filter(
          ({ sdObjType, entlassen }) => sdObjType === 'KUNDE' && !entlassen,
        )
        const person = people[0]
        const { title, html } = texts.write(r, texts.mails)
        const own = `${folder.split('/')[0]}@musterwerk.example`
        // Most senders are known. Some match two companies, some none.
        const isKnown = r.chance(0.7)
        const possibleSenders = !isKnown
          ? []
          : r.chance(0.7) && person
            ? [person]
            : [customer, get('customer', 1 + (code % customers))!]
        const possibleProjects = isKnown && r.chance(0.5) ? pointing('project', 'kundenCode', code).slice(0, 2) : []
        const theirs = isKnown ? (person?.eMail ?? customer.eMail) : `info@neukunde-${index}.example`
        const isSent = folder.endsWith('sent')
        const isDone = index < length * 0.4
        return {
          id: `${folder}/${index + 1}`,
          title,
          body:
            index === 3
              ? `<p>Alter Zeichensatz: Gr\u00fc\u00dfe aus K\u00f6ln</p>`
              : `<p>Guten Tag,</p>${html}<p>${person?.anzeigename ?? 'Einkauf'}</p><img src="https://zaehlpixel.example/${index}.gif">`,
          date,
          from: isSent ? own : theirs,
          to: isSent ? theirs : own,
          cc: '',
          isRead: isDone || r.chance(0.3),
          assignStatus: isDone ? (r.chance(0.8) ? 'ALREADY_ASSIGNED' : 'ITEM_IGNORED') : 'NOT_YET_ASSIGNED',
          possibleSenders,
          possibleProjects,
          ...(folder === 'service/inbox' && odd[length - 1 - index]),
        }
      }),
    ),
  )
}
