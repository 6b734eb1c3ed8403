import type { ApolloClient } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { type ReactNode, useEffect, useState } from 'react'
import { closeNotice, notify } from '../../core/notify.ts'
import { useObjectLock } from '../../data/locks.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyShape } from '../../data/request.ts'
import { t } from '../../i18n/texts.ts'
import { useStable } from '../../lib/equal.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormSource } from '../../masks/record/form.ts'
import { useEntityRecord } from '../../masks/record/useEntityRecord.ts'
import { useEntityRights } from '../../masks/record/useEntityRights.ts'
import { useLostCreates } from '../../masks/saving/lostCreates.ts'
import type { EntityType } from '../../model/index.ts'
import { useDraft, useDraftHolder } from './draft.tsx'
import type { DraftDocument } from './draftChanges.ts'
import { DraftCopy, PerhapsStored, type Send } from './draftCopy.ts'

/** The operations on the server's copies of one kind of record. */
export interface Copies<Origin> {
  entity: EntityType
  /** The fields that are loaded from the record itself while another user has locked it. */
  stored: AnyShape
  create: (client: ApolloClient, origin: Origin) => Promise<{ id: string; data: DraftDocument }>
  send: (client: ApolloClient, copy: { id: string; data: DraftDocument }) => Send
  read: (client: ApolloClient, id: string) => Promise<DraftDocument | undefined>
  remove: (client: ApolloClient, id: string) => Promise<unknown>
  /** The origin for a copy of a stored record. */
  originOf: (id: number) => Origin
}

/**
 * Loads the server's copy of a record, or the record itself if the user can only read it. Shows `question` until the
 * origin of the copy is known.
 */
export function useCopySource<Origin>(
  mask: MaskConfig,
  copies: Copies<Origin>,
  origin: Origin | undefined,
  question: ReactNode,
): FormSource {
  const { draft } = useDraftHolder()
  const purpose = usePurpose(mask)
  const { failed, retry } = useMakeDraft(mask, copies, purpose === 'toWrite' ? origin : undefined)
  const head = useDraft(({ head }) => head)
  const isDirty = useDraft(({ isDirty }) => isDirty) ?? false
  const { isOutdated, look } = useIsOutdated(mask, copies.entity)
  useServerAwayNotice()

  const stored = useEntityRecord(
    mask.id,
    { untyped: true, entity: copies.entity, data: copies.stored, filter: [{ id: { $eq: Number(mask.id) } }] },
    purpose !== 'toRead' || !!draft,
  )

  if (draft && head)
    return {
      state: 'ready',
      record: head,
      refetch: look,
      keep: () => {},
      copy: { isDirty, isOutdated, change: (values) => draft.changeHead(values) },
    }
  // Also read-only while the copy is being made after another user has released the lock.
  const isReadOnly = true
  if (stored.value) return { isReadOnly, state: 'ready', record: stored.value, refetch: stored.refetch }
  if (failed) return { isReadOnly, state: 'failed', refetch: retry }
  if (stored.failed) return { isReadOnly, state: 'failed', refetch: stored.refetch }
  if (purpose === 'toRead' && !stored.loading) return { isReadOnly, state: 'missing' }
  return { isReadOnly, state: 'loading', instead: origin ? undefined : question }
}

/**
 * Whether to make a copy or to read the record. A copy is only made after the server has granted the lock. Users
 * without the right to edit the record do not request it, so they never lock out others.
 */
function usePurpose(mask: MaskConfig): 'toWrite' | 'toRead' | undefined {
  const { isCreateMode } = mask
  const { update } = useEntityRights(mask, undefined)
  const { loading, locked } = useObjectLock()
  const [isAsked, setAsked] = useState(isCreateMode)
  if (loading && !isAsked) setAsked(true)
  if (!isCreateMode && !update) return 'toRead'
  if (!isAsked || loading) return undefined
  return locked ? 'toRead' : 'toWrite'
}

/** Checks whether another user has saved the record while the connection or the lock was lost. */
function useIsOutdated({ id, isCreateMode }: MaskConfig, entity: EntityType) {
  const { draft } = useDraftHolder()
  const read = useReadRecords()
  const [outdated, setOutdated] = useState<string>()
  const look = async () => {
    // The user's own save may have changed the record.
    if (isCreateMode || draft?.isSaveUncertain) return
    const data = { id: null, updateTime: null }
    const [stored] = await read({ untyped: true, entity, data, filter: [{ id: { $eq: Number(id) } }] }, 1)
    if (stored && stored.updateTime !== draft?.stored.updateTime) setOutdated(draft?.stored.updateTime)
  }
  // A save updates `stored`, which ends the warning.
  return { isOutdated: !!outdated && outdated === draft?.stored.updateTime, look }
}

/** Says that changes wait for the server, as long as they do. */
function useServerAwayNotice() {
  const isAway = useDraft(({ isServerAway }) => isServerAway)
  useEffect(() => {
    if (!isAway) return
    const notice = notify({ text: t('ERP.SERVER_AWAY'), autoHideDuration: null })
    return () => closeNotice(notice)
  }, [isAway])
}

/**
 * Makes the server's copy as soon as its origin is known, and deletes it when the form closes. Later changes of the
 * origin do not replace the copy and its typed values: a new record gets its id while it is open, and a lock can be
 * lost and regained.
 */
function useMakeDraft<Origin>({ isCreateMode }: MaskConfig, copies: Copies<Origin>, from: Origin | undefined) {
  const client = useApolloClient()
  const { hold } = useDraftHolder()
  const wanted = useStable(from)
  const latest = useLatest({ known: wanted, isNew: isCreateMode })
  const beginCreate = useLostCreates(copies.entity, isCreateMode)
  const [origin, setOrigin] = useState(wanted)
  if (!origin && wanted) setOrigin(wanted)
  const [attempt, setAttempt] = useState(1)
  const [failed, setFailed] = useState(0)

  useEffect(() => {
    if (!origin) return
    let close: (() => void) | undefined
    let isOver = false
    copies.create(client, origin).then(
      (first) => {
        let copy = first
        let send = copies.send(client, copy)
        const drop = () => void copies.remove(client, copy.id).catch(() => {})
        if (isOver) return drop()
        let find = beginCreate()
        const draft = new DraftCopy(copy.data, {
          send: (change, rows) => {
            if (change.kind === 'save') find = beginCreate()
            return send(change, rows)
          },
          read: () => copies.read(client, copy.id),
          renew: async (unanswered) => {
            const { known = origin, isNew } = latest.current
            const id = unanswered && isNew ? await find(unanswered) : 'missing'
            if (id === 'unknown') throw new PerhapsStored()
            copy = await copies.create(client, id === 'missing' ? known : copies.originOf(id))
            send = copies.send(client, copy)
            return copy.data
          },
        })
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
  }, [client, copies, origin, hold, attempt, latest, beginCreate])
  return { failed: failed === attempt, retry: () => setAttempt(attempt + 1) }
}
