// Files the mails of linked mailboxes under a company, project or ticket, or ignores them.
import { GraphQLError } from 'graphql'
import { type Context, own } from '../context.ts'
import { listOf } from '../query.ts'
import type { Row, Store } from '../store.ts'

type Place = { mailboxId: string; mailFolderId: string; mailId: string }

/** The mails of a folder without those from blocked senders. */
function inFolder(store: Store, mailboxId: string, folderId: string) {
  const hidden = store.all('incomingMailBlockedSender').flatMap(({ address }) => (address ? [String(address)] : []))
  return store
    .all('mailboxContent')
    .filter(({ id }) => String(id).startsWith(`${mailboxId}/${folderId}/`))
    .filter(({ from }) => !hidden.some((address) => String(from).endsWith(address)))
}

function mailAt({ mailId }: Place, { store }: Context): Row {
  const mail = store.get('mailboxContent', mailId)
  if (!mail) throw new GraphQLError('Die E-Mail liegt nicht mehr im Postfach.', { extensions: { code: 'NOT_FOUND' } })
  return mail
}
/** Returns a mail that has not been filed yet. If another user was faster, the request is refused. */
function unfiled(place: Place, context: Context): Row {
  const mail = mailAt(place, context)
  if (mail.convertedMail)
    throw new GraphQLError('Die E-Mail ist schon zugeordnet.', { extensions: { code: 'ALREADY_ASSIGNED' } })
  return mail
}

const change = (more: (mail: Row) => Row) =>
  own('mailboxId String!, mailFolderId String!, mailId String!', (place, context) => {
    const { store, user } = context
    store.put('mailboxContent', { id: place.mailId, ...more(mailAt(place, context)) }, { by: user.code })
    return true
  })

function asMail(mail: Row, values: Row, { store, user }: Context) {
  return store.put(
    'eMail',
    {
      art: 'EINGEHEND_HTML',
      betreff: mail.title,
      bodyHtml: mail.body,
      from: mail.from,
      to: mail.to,
      cc: mail.cc,
      datum: mail.date,
      benutzerCode: user.code,
      erstellerBenutzerCode: user.code,
      anhaenge: [],
      ...values,
    },
    { by: user.code },
  )
}

export default {
  readMailboxes: own((_, { store }) =>
    store.all('mailbox').map((mailbox) => ({
      ...mailbox,
      folder: (mailbox.folder as Row[]).map((folder) => {
        const mails = inFolder(store, String(mailbox.id), String(folder.id))
        return {
          ...folder,
          unreadItemsCount: mails.filter(({ isRead }) => !isRead).length,
          unassignedItemsCount: mails.filter(({ assignStatus }) => assignStatus === 'NOT_YET_ASSIGNED').length,
        }
      }),
    })),
  ),

  readMailboxContent: own(
    ({ mailboxId, folderId, filterStatus, filterSender, dateFrom, dateTo, querySize, queryPage }, { store }) => {
      const day = ({ date }: Row) => String(date).slice(0, 10)
      const mails = inFolder(store, mailboxId, folderId)
        .filter(({ assignStatus }) => !filterStatus?.length || filterStatus.includes(assignStatus))
        .filter(({ from }) => !filterSender?.length || filterSender.includes(from))
        .filter((mail) => (!dateFrom || day(mail) >= dateFrom) && (!dateTo || day(mail) <= dateTo))
        .sort((a, b) => String(b.date).localeCompare(String(a.date)))
      return listOf('mailboxContent', mails, { querySize, queryPage }, store)
    },
  ),

  assignMail: own(({ sdObjMemberCode, sdObjType, apCode, projektCode, ...place }, context) => {
    const { store, user } = context
    const mail = unfiled(place, context)
    const convertedMail = asMail(
      mail,
      { sdObjMemberCode, sdObjType, ansprechpartnerCode: apCode ?? 0, projektCode: projektCode ?? 0 },
      context,
    )
    return store.put(
      'mailboxContent',
      { id: mail.id, assignStatus: 'ALREADY_ASSIGNED', convertedMail, convertedEMailCode: convertedMail.code },
      { by: user.code },
    )
  }),
  assignMailToObject: own(
    'mailboxId String!, mailFolderId String!, mailId String!, objectType ObjectType!, objectKey PrimaryKey!',
    ({ objectType, objectKey, ...place }, context) => {
      const mail = unfiled(place, context)
      return context.store.put(
        'mailboxContent',
        {
          id: mail.id,
          assignStatus: 'ASSIGNED_TO_OBJECT',
          convertedObjectType: objectType,
          convertedObjectKey: objectKey,
        },
        { by: context.user.code },
      )
    },
  ),
  convertMailToTempfile: own('mailboxId String!, mailFolderId String!, mailId String!', (place, context) => {
    const { title, body, from } = mailAt(place, context)
    const { files } = context.sandbox
    const name = `${String(title).replace(/[\\/:*?"<>|]/g, ' ')}.eml`
    const id = files.text(name, 'message/rfc822', `From: ${from}\nContent-Type: text/html; charset=utf-8\n\n${body}`)
    return { id, dateiname: name, fileInfos: files.infos(id) }
  }),

  ignoreMail: change(() => ({ assignStatus: 'ITEM_IGNORED' })),
  unignoreMail: change(() => ({ assignStatus: 'NOT_YET_ASSIGNED' })),
  setMailState: own(
    'mailboxId String!, mailFolderId String!, mailId String!, readState Boolean',
    ({ readState, ...place }, context) => {
      const mail = mailAt(place, context)
      context.store.put('mailboxContent', { id: mail.id, isRead: readState }, { by: context.user.code })
      return readState
    },
  ),
  deleteMail: own('mailboxId String!, mailFolderId String!, mailId String!', (place, context) =>
    context.store.remove('mailboxContent', mailAt(place, context).id, context.user.code),
  ),
  archiveMail: own('mailboxId String!, mailFolderId String!, mailId String!', (place, context) =>
    context.store.remove('mailboxContent', mailAt(place, context).id, context.user.code),
  ),
}
