import type { AnyRecord } from '../../data/request.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormSource } from '../../masks/record/form.ts'
import { parseMaskTemplate } from '../../masks/record/template.ts'
import { type DocumentKind, documentKinds } from '../../model/documentKinds.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { useDocumentContext } from './DraftContext.tsx'
import {
  createDraft,
  type DraftOrigin,
  deleteDraft,
  readDocument,
  sendChange,
  storedShape,
} from './documentOperations.ts'
import { kindRules } from './documentShapes.ts'
import { usePartnerQuestion } from './PartnerQuestion.tsx'
import { type Drafts, useDraftSource } from './useDraftSource.ts'

/** Loads a draft of the document. For a new document it asks for the company, unless the template names one. */
export function useDocumentSource(mask: MaskConfig): FormSource {
  const { kind } = useDocumentContext()
  const { partner, question } = usePartnerQuestion(kindRules[kind])
  return useDraftSource(mask, draftsOf[kind], originOf(mask, partner), question)
}

const draftsOf = Object.fromEntries(
  documentKinds.map((kind): [DocumentKind, Drafts<DraftOrigin>] => [
    kind,
    {
      entity: kind,
      stored: storedShape(kind),
      create: (client, origin) => createDraft(client, kind, origin),
      send: (client, { id }) => sendChange(client, kind, id),
      read: (client, id) => readDocument(client, kind, id),
      remove: deleteDraft,
      originOf: (documentId) => ({ documentId }),
    },
  ]),
) as Record<DocumentKind, Drafts<DraftOrigin>>

function originOf(mask: MaskConfig, partner: AnyRecord | undefined): DraftOrigin | undefined {
  if (mask.isEditMode) return { documentId: Number(mask.id) }
  if (partner) return { for: businessPartnerEntity(partner), forId: partner.id }
  const template = mask.template && parseMaskTemplate(`${mask.template.entity}:${mask.template.id}`)
  if (!template) return undefined
  const { entity, id, businessPartnerType, businessPartnerId } = template
  const subject = businessPartnerType as string
  if (subject !== 'customer' && subject !== 'supplier' && subject !== 'project') return undefined
  return { for: subject, forId: businessPartnerId, ...(entity === 'contact' && { contactId: id }) }
}
