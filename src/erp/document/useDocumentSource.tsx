import { useApolloClient } from '@apollo/client/react'
import { useEffect, useState } from 'react'
import { useObjectLock } from '../../data/locks.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord, AnyShape } from '../../data/request.ts'
import { useStable } from '../../lib/equal.ts'
import type { FormSource } from '../../masks/form.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import { parseMaskTemplate } from '../../masks/template.ts'
import { useEntityRecord } from '../../masks/useEntityRecord.ts'
import { businessPartnerEntity } from '../../pickers/BusinessPartnerPicker.tsx'
import { headFields, positionFields } from './documentKinds.ts'
import { useDraft, useDraftCopy } from './draft.tsx'
import { DraftCopy } from './draftCopy.ts'
import { createCopy, type DraftOrigin, deleteCopy, sendChange } from './operations.ts'
import { PartnerQuestion } from './PartnerQuestion.tsx'

/** The server's copy of a document; the document itself, to read, while somebody else holds it. */
export function useDocumentSource(mask: MaskConfig): FormSource {
  const { kind, draft } = useDraftCopy()
  const lock = useWhoseItIs(mask)
  const [partner, setPartner] = useState<AnyRecord>()
  const origin = originOf(mask, partner)
  const { failed, retry } = useMakeDraft(lock === 'ours' ? origin : undefined)
  const head = useDraft(({ head }) => head)
  const isDirty = useDraft(({ isDirty }) => isDirty) ?? false
  const { isOutdated, look } = useIsOutdated(mask)

  const stored = useEntityRecord(
    mask.id,
    {
      untyped: true,
      entity: kind,
      data: { ...headFields[kind], id: null, positionList: [positionFields[kind]] } as AnyShape,
      filter: [{ id: { $eq: Number(mask.id) } }],
    },
    lock !== 'taken' || !!draft,
  )

  if (draft && head)
    return {
      state: 'ready',
      record: head,
      refetch: look,
      keep: () => {},
      copy: { isDirty, isOutdated, change: (values) => draft.changeHead(values) },
    }
  if (stored.value) return { state: 'ready', record: stored.value, refetch: stored.refetch }
  if (failed) return { state: 'failed', refetch: retry }
  if (stored.failed) return { state: 'failed', refetch: stored.refetch }
  if (!origin) return { state: 'loading', instead: <PartnerQuestion kind={kind} onChoose={setPartner} /> }
  return { state: 'loading' }
}

/** The copy may be made only when the server has said that the document is free. */
function useWhoseItIs({ isCreateMode }: MaskConfig): 'asked' | 'ours' | 'taken' {
  const { loading, locked } = useObjectLock()
  const [isAsked, setAsked] = useState(isCreateMode)
  if (loading && !isAsked) setAsked(true)
  if (!isAsked || loading) return 'asked'
  return locked ? 'taken' : 'ours'
}

/** While the connection or the lock was gone, somebody else may have changed the document. */
function useIsOutdated({ id, isCreateMode }: MaskConfig) {
  const { kind, draft } = useDraftCopy()
  const read = useReadRecords()
  const [outdated, setOutdated] = useState<string>()
  const look = async () => {
    if (isCreateMode) return
    const data = { id: null, updateTime: null }
    const [stored] = await read({ untyped: true, entity: kind, data, filter: [{ id: { $eq: Number(id) } }] }, 1)
    if (stored && stored.updateTime !== draft?.stored.updateTime) setOutdated(draft?.stored.updateTime)
  }
  // Whoever has saved all the same has the newest again.
  return { isOutdated: !!outdated && outdated === draft?.stored.updateTime, look }
}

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

/**
 * Makes the server's copy as soon as it is known of what, and deletes it with the form. Once there it stays, with all
 * that was typed: a new document gets its id while it is open, and a lock can be lost and found again.
 */
function useMakeDraft(from: DraftOrigin | undefined) {
  const client = useApolloClient()
  const { kind, hold } = useDraftCopy()
  const wanted = useStable(from)
  const [origin, setOrigin] = useState(wanted)
  if (!origin && wanted) setOrigin(wanted)
  const [attempt, setAttempt] = useState(1)
  const [failed, setFailed] = useState(0)

  useEffect(() => {
    if (!origin) return
    let close: (() => void) | undefined
    let isOver = false
    createCopy(client, kind, origin).then(
      ({ id, data }) => {
        const drop = () => void deleteCopy(client, id).catch(() => {})
        if (isOver) return drop()
        const draft = new DraftCopy(data, sendChange(client, kind, id))
        close = () => {
          draft.close()
          drop()
        }
        hold(draft)
      },
      () => setFailed(attempt),
    )
    return () => {
      isOver = true
      close?.()
      hold(undefined)
    }
  }, [client, kind, origin, hold, attempt])
  return { failed: failed === attempt, retry: () => setAttempt(attempt + 1) }
}
