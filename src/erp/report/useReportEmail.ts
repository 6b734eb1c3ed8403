import { DateTime } from 'luxon'
import { notify } from '../../core/notify.ts'
import { uploadProblem } from '../../core/uploadProblem.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { describeTempFile, useTempFileConversion, useUploadTempFile } from '../../data/files.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { t } from '../../i18n/texts.ts'
import type { EmailTemplateKind } from '../../masks/email/useEmailTemplates.ts'
import type { EmailStart } from '../../masks/email/useTemplateEmail.tsx'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { businessPartnerEntity, ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { isCreditNote } from './reportTexts.ts'

const templateKinds: Partial<Record<DocumentKind, EmailTemplateKind>> = {
  offer: 'OFFER',
  contract: 'BOOKING',
  deliveryNote: 'DELIVERY_NOTE',
  invoice: 'INVOICE',
  demand: 'INQUIRY',
  order: 'ORDER',
}
/** Credit notes have no templates of their own, and those for invoices would call them invoices. */
export const templateKindsOf = (kind: DocumentKind, document: AnyRecord): EmailTemplateKind[] =>
  [isCreditNote(kind, document) ? [] : (templateKinds[kind] ?? []), 'ERP_OBJECTS' as const].flat()

/** A printed document, made in the browser or by the server. */
export interface PrintedFile {
  name: string
  /** The address of the preview. */
  url: string
  mimeType: string
  /** Returns the PDF with the latest changes. */
  read: () => Promise<Blob>
  /** The temporary file, if the server has printed the document. */
  stored?: AnyRecord
}

interface Options {
  kind: DocumentKind
  document: AnyRecord & { id: number }
  file: PrintedFile | undefined
}

/** Returns a function that starts an email to the document's recipient with the PDF attached. */
export function useReportEmail({ kind, document, file }: Options) {
  const convert = useTempFileConversion()
  const upload = useUploadTempFile()
  const { change } = useEntityEventsContext()

  /** Stores the sent PDF with the document while the user writes the email. */
  const archive = (tempfileId: string) =>
    change(
      convert({
        target: 'ArchivPdf',
        subObjectTargetType: ObjectTypeByEntity[kind]!,
        targetCode: document.id,
        tempfileId,
      }),
      () => ({ type: 'upsert', entity: kind, data: { id: document.id } }),
    ).catch((error: Error) => notify({ text: t('SIMPLE_REPORT.NOT_ARCHIVED'), variant: 'error', error }))

  const attach = async ({ name, read, stored }: PrintedFile) => {
    if (stored) return { id: stored.id, fileInfos: stored.fileInfos }
    const pdf = new File([await read()], name, { type: 'application/pdf' })
    const uploaded = await upload(pdf)
    void archive(uploaded.generatedObject)
    return describeTempFile(uploaded, pdf)
  }

  return async (): Promise<EmailStart | undefined> => {
    if (!file) return undefined
    try {
      const attachment = { date: DateTime.now().toISO(), fileName: file.name, ...(await attach(file)) }
      return {
        entityTemplate: recipientOf(document),
        params: { tempFileAttachements: JSON.stringify([attachment]) },
      }
    } catch (error) {
      // No email is started without the right attachment.
      notify({ text: uploadProblem(error, file.name), variant: 'error', error: error as Error })
      return undefined
    }
  }
}

function recipientOf(document: AnyRecord): EmailStart['entityTemplate'] {
  const { businessPartnerId, contactId } = document
  if (!businessPartnerId) return undefined
  const entity = businessPartnerEntity(document)
  return contactId
    ? { entity: 'contact', id: `${contactId}:${entity}:${businessPartnerId}` }
    : { entity, id: businessPartnerId }
}
