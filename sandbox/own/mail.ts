// Writing e-mails: possible recipients, the values of text marks, and sending.
import { type Context, own } from '../context.ts'
import { finder } from '../find.ts'
import { failingSender, slowSender } from '../senders.ts'
import type { Row } from '../store.ts'
import { fileIdOf } from './files.ts'

const recipients: [entity: string, isKind: (row: Row) => boolean, id: string, type: string][] = [
  ['contact', (row) => row.sdObjType === 'KUNDE' && !row.entlassen, 'KundeAp', 'KUNDENANSPRECHPARTNER'],
  ['contact', (row) => row.sdObjType === 'LIEFERANT' && !row.entlassen, 'LieferantAp', 'LIEFERANTENANSPRECHPARTNER'],
  ['customer', () => true, 'Kunde', 'KUNDE'],
  ['supplier', () => true, 'Lieferant', 'LIEFERANT'],
  ['user', (row) => row.benutzerArt !== 'RESSOURCE' && !row.ausgeschieden, 'Benutzer', 'MITARBEITER'],
]

/** The values of text marks, taken from the records of the mail. */
function markValues(args: Row, { store, user }: Context) {
  const custom = Object.fromEntries(
    ((args.textFieldCustom ?? []) as Row[]).map(({ key, value }) => [key, readJson(String(value))]),
  )
  const contact = store.get('contact', args.textFieldApCode)
  const salutation = store.get('salutation', contact?.anredeCode)
  const records: Record<string, Row | null | undefined> = {
    benutzer: args.textFieldUserCode ? store.get('user', args.textFieldUserCode) : user,
    projekt: store.get('project', args.textFieldProjectCode),
    ansprechpartner: contact,
    kunde: store.get('customer', args.textFieldCustomerCode),
    lieferant: store.get('supplier', args.textFieldSupplierCode),
    ticket: store.get('ticket', args.textFieldTicketId),
    ...custom,
  }
  return (accessor: string) => {
    if (accessor === 'Anrede')
      return contact
        ? `${salutation?.standardBriefanrede ?? 'Guten Tag'} ${contact.name}`
        : 'Sehr geehrte Damen und Herren'
    const [record = '', field = ''] = accessor.split('.')
    return String(records[record]?.[field] ?? '')
  }
}
const readJson = (text: string) => {
  try {
    return JSON.parse(text) as Row
  } catch {
    return {}
  }
}

const mark = /<span[^>]*class="[^"]*\btextmarke\b[^"]*"[^>]*data-item="([^"]*)"[^>]*>.*?<\/span>/gs

const process = (option: string) =>
  own(
    `templateId ID, templateContent String, ${option}, textFieldUserCode Int, textFieldCustomerCode Int, textFieldSupplierCode Int, textFieldProjectCode Int, textFieldApCode Int, textFieldApSdObjType SdObjType, textFieldTicketId ID, textFieldMailContactIds [String], textFieldCustom [StringKeyValue]`,
    (args, context) => {
      const { store, sandbox } = context
      const template = args.templateId ? store.get('eMailTemplate', args.templateId) : undefined
      const valueOf = markValues(args, context)
      const filled = (text: unknown) => String(text ?? '').replace(mark, (_, accessor: string) => valueOf(accessor))
      return {
        subject: filled(template?.betreff),
        body: filled(args.templateContent ?? template?.body),
        createdAttachementTempfiles: args.createTemplateAttachments
          ? ((template?.anhaenge ?? []) as Row[]).flatMap(({ name, fileInfos }) => {
              const id = sandbox.files.copy(fileIdOf(fileInfos as Row), String(name))
              return id ? [{ id, name, size: sandbox.files.get(id)!.bytes.length }] : []
            })
          : [],
      }
    },
  )

export default {
  getProcessedMailTemplateV2: process('createTemplateAttachments Boolean'),
  getProcessedMailTemplateWithSubject: process('signatureId ID'),

  searchMailContact: own(({ searchValue, filterTypes }, { store }) => {
    const isFound = finder(searchValue)
    return recipients
      .filter(([, , , type]) => !filterTypes?.length || filterTypes.includes(type))
      .flatMap(([entity, isKind, prefix, type]) =>
        store
          .all(entity)
          .filter((row) => row.eMail && isKind(row) && isFound(row.anzeigename ?? row.name, row.eMail))
          .slice(0, 50)
          .map((contact) => ({
            uniqueId: `${prefix}_${contact.code}`,
            mailAddress: contact.eMail,
            anzeigeName: contact.anzeigename ?? contact.name,
            objCode: contact.code,
            type,
            contact,
          })),
      )
  }),

  // Sending takes a moment. The client is notified by the change subscription.
  startJobSaveSendMail: own(({ mail, senderMailAddress }, { store, user }) => {
    const job = { __typename: 'SaveSendMailJob', id: crypto.randomUUID(), jobState: 'UNSTARTED', errorMessages: null }
    const { code } = store.put('eMail', { ...mail, saveSendMailJob: job }, { by: user.code })
    const sender = senderMailAddress ?? store.get('eMail', code)?.from
    setTimeout(
      () => {
        const addresses = String(store.get('eMail', code)?.to ?? '')
        const error =
          sender === failingSender
            ? 'Der Mailserver hat die Anmeldung abgelehnt.'
            : /@[^;\s]/.test(addresses)
              ? undefined
              : 'Die E-Mail hat keinen gültigen Empfänger.'
        store.put(
          'eMail',
          error
            ? { code, saveSendMailJob: { ...job, jobState: 'COMPLETED_WITH_ERROR', errorMessages: [error] } }
            : { code, art: 'AUSGEHEND', datum: new Date().toISOString(), saveSendMailJob: null },
          { by: user.code },
        )
      },
      sender === slowSender ? 10_000 : 1500,
    ).unref()
    return { ...job, createdMail: store.get('eMail', code) }
  }),
}
