// Stored files: their descriptions, temporary copies, and their conversion to documents.

import { type Context, own } from '../context.ts'
import type { Files } from '../files.ts'
import type { Row, Store } from '../store.ts'

/**
 * The location of each kind of file: its entity, and the list that contains it unless it belongs to the record itself.
 */
const places: Record<string, [entity: string, list?: string]> = {
  Dokument: ['document'],
  Brief: ['letter'],
  Besuchsbericht: ['visitationReport'],
  WordLetterTemplate: ['wordLetterTemplate'],
  WordDocumentTemplate: ['wordDocumentTemplate'],
  Datei: ['inboundInvoice', 'belege'],
  EMailAnhang: ['eMail', 'anhaenge'],
  TicketAnhang: ['ticket', 'attachements'],
  CrmAnhangNotiz: ['note', 'anhaenge'],
  CrmAnhangAufgabe: ['task', 'anhaenge'],
  CrmAnhangTelefonat: ['callMemo', 'anhaenge'],
  CrmAnhangTermin: ['appointment', 'anhaenge'],
  SalesOpportunityAttachment: ['salesOpportunities', 'attachements'],
  // The names that createTempFile uses
  E_MAIL_ATTACHEMENT: ['eMail', 'anhaenge'],
  DOCUMENT: ['document'],
  LETTER: ['letter'],
}

/** The description of a stored file, by its kind and the key of its record. */
function storedFile(store: Store, kind: string, id: unknown): Row | undefined {
  const [entity, list] = places[kind] ?? []
  if (!entity) return undefined
  const holder = list
    ? store
        .all(entity)
        .flatMap((row) => (row[list] ?? []) as Row[])
        .find((file) => [file.code, file.iD, file.id].some((key) => key != null && String(key) === String(id)))
    : store.get(entity, id)
  return holder?.fileInfos as Row | undefined
}

/**
 * Replaces a stored file with an edited one. The original receipt of an invoice is kept; the edited version becomes a
 * copy.
 */
export function updateStoredFile({ store, sandbox, user }: Context, kind: string, id: unknown, temporary: string) {
  const invoice = kind === 'Datei' && store.all('inboundInvoice').find((row) => receiptOf(row, id))
  const receipt = invoice && receiptOf(invoice, id)
  if (!receipt || receipt.parentCode) {
    const isReplaced = sandbox.files.replace(fileIdOf(storedFile(store, kind, id)), temporary)
    const [entity, list] = places[kind] ?? []
    const holder = invoice || (entity && !list && store.get(entity, id))
    if (isReplaced && entity && holder) store.put(entity, holder, { by: user.code })
    return isReplaced
  }
  const fileInfos = sandbox.files.infos(temporary)
  if (!fileInfos) return false
  const copy = { ...receipt, code: sandbox.nextNumber(), parentCode: receipt.code, fileInfos }
  store.put('inboundInvoice', { ...invoice, belege: [...(invoice.belege as Row[]), copy] }, { by: user.code })
  return true
}
const receiptOf = ({ belege }: Row, id: unknown) =>
  (belege as Row[] | undefined)?.find(({ code }) => String(code) === String(id))

export const fileIdOf = (infos: Row | undefined) =>
  String((infos?.fileServiceProviderInfos as Row | undefined)?.id ?? '')

const tempFile = (files: Files, id: string) => ({
  id,
  dateiname: files.get(id)!.name,
  datum: new Date().toISOString(),
  fileInfos: files.infos(id),
})

export default {
  getFileInfo: own(
    ({ type, codeOrId }, { store }) => storedFile(store, type, codeOrId)?.fileServiceProviderInfos ?? null,
  ),

  createTempFile: own(({ type, id }, { store, sandbox }) => {
    const file = storedFile(store, type, id)
    // Users rename files in their records.
    const copy = sandbox.files.copy(fileIdOf(file), file?.fileEntityFilename as string | undefined)
    return copy ? tempFile(sandbox.files, copy) : null
  }),

  convertTempFile: own(({ tempFileIds, targetType, targetCode }, { store, sandbox, user }) => {
    if (targetType !== 'DOKUMENT' && targetType !== 'BRIEF')
      return { ok: false, errorMessage: `${targetType} gibt es hier nicht.` }
    const entity = targetType === 'BRIEF' ? 'letter' : 'document'
    const made = (tempFileIds as string[]).flatMap((id): Row[] => {
      const fileInfos = sandbox.files.infos(id)
      if (!fileInfos) return []
      const name = fileInfos.fileEntityFilename
      const about = { datum: new Date().toISOString(), benutzerCode: user.code, dateiPfad: name, fileInfos }
      const saved = store.put(
        entity,
        targetCode
          ? { code: targetCode, ...about }
          : { ...about, notiz: name.replace(/\.\w+$/, ''), infofensterName: '', documentParentCode: 0 },
        { by: user.code },
      )
      return [saved]
    })
    return made[0]
      ? { ok: true, targetCode: made[0].code, targetId: String(made[0].code), errorMessage: null }
      : { ok: false, errorMessage: 'Die Datei gibt es nicht mehr.' }
  }),
}
