import type { ApolloClient } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { closeNotice, notify } from '../../core/notify.ts'
import { useEntityEvents } from '../../data/events.tsx'
import { useObjectLock } from '../../data/locks.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord, AnyShape } from '../../data/request.ts'
import { t } from '../../i18n/texts.ts'
import { isEqual, useStable } from '../../lib/equal.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormSource } from '../../masks/record/form.ts'
import { useEntityRecord } from '../../masks/record/useEntityRecord.ts'
import { useEntityRights } from '../../masks/record/useEntityRights.ts'
import { useLostCreates } from '../../masks/saving/lostCreates.ts'
import { isUnnoticed } from '../../masks/saving/versions.ts'
import type { EntityType } from '../../model/index.ts'
import { useDraftContext, useDraftValue } from './DraftContext.tsx'
import { Draft, PerhapsStored, type Send } from './draft.ts'
import type { DraftDocument } from './draftChanges.ts'

/** A record that the server keeps for one form until it is saved. It calculates the record after every change. */
export interface ServerDraft {
  id: string
  data: DraftDocument
}

/** The operations on the drafts of one kind of record. */
export interface Drafts<Origin> {
  entity: EntityType
  /** The fields that are loaded from the record itself while another user has locked it. */
  stored: AnyShape
  create: (client: ApolloClient, origin: Origin) => Promise<ServerDraft>
  send: (client: ApolloClient, draft: ServerDraft) => Send
  read: (client: ApolloClient, id: string) => Promise<DraftDocument | undefined>
  remove: (client: ApolloClient, id: string) => Promise<unknown>
  /** The origin of a draft that changes a stored record. */
  originOf: (id: number) => Origin
}

/**
 * Loads a draft of the record, or the record itself if the user can only read it. Shows `question` until the origin of
 * the draft is known.
 */
export function useDraftSource<Origin>(
  mask: MaskConfig,
  drafts: Drafts<Origin>,
  origin: Origin | undefined,
  question: ReactNode,
): FormSource {
  const { draft } = useDraftContext()
  const purpose = usePurpose(mask)
  const { failed, retry } = useCreateDraft(mask, drafts, purpose === 'toWrite' ? origin : undefined)
  const head = useDraftValue(({ head }) => head)
  const isDirty = useDraftValue(({ isDirty }) => isDirty) ?? false
  const { isOutdated, isUnnoticed, look } = useIsOutdated(mask, drafts)
  useServerAwayNotice()

  const stored = useEntityRecord(mask.id, {
    untyped: true,
    entity: drafts.entity,
    data: drafts.stored,
    filter: [{ id: { $eq: Number(mask.id) } }],
    skip: purpose !== 'toRead' || !!draft,
  })

  if (draft && head)
    return {
      state: 'ready',
      record: head,
      refetch: look,
      keep: () => {},
      draft: { isDirty, isOutdated, isUnnoticed, look, change: (values) => draft.changeHead(values) },
    }
  // Also read-only while the draft is being created after another user has released the lock.
  const isReadOnly = true
  if (stored.value) return { isReadOnly, state: 'ready', record: stored.value, refetch: stored.refetch }
  if (failed) return { isReadOnly, state: 'failed', refetch: retry }
  if (stored.failed) return { isReadOnly, state: 'failed', refetch: stored.refetch }
  if (purpose === 'toRead' && !stored.loading) return { isReadOnly, state: 'missing' }
  return { isReadOnly, state: 'loading', instead: origin ? undefined : question }
}

/**
 * Whether to create a draft or to read the record. A draft is only created after the server has granted the lock. Users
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

/**
 * Checks whether another user has saved the record while the connection or the lock was lost. Reports each of their
 * saves only once: after the warning, the user may replace it.
 */
function useIsOutdated(
  { id, isCreateMode }: MaskConfig,
  { entity, stored }: Pick<Drafts<unknown>, 'entity' | 'stored'>,
) {
  const { draft } = useDraftContext()
  const read = useReadRecords()
  const [outdated, setOutdated] = useState<string>()
  /** The newest version that is no news although the draft does not contain it. */
  const known = useRef<string>(undefined)
  const learning = useRef<Promise<void>>(undefined)
  const warned = useRef(0)
  const readVersion = async (background = false): Promise<AnyRecord | undefined> => {
    const status = ['frozen', 'isClosed'].filter((name) => name in stored)
    const data = Object.fromEntries(['id', 'updateTime', ...status].map((name) => [name, null]))
    const filter = [{ id: { $eq: Number(id) } }]
    const [version] = await read({ untyped: true, entity, data, filter, background }, 1)
    return version
  }
  // The user has changed a file of the record, such as its archived PDF.
  useEntityEvents((event) => {
    if (event.type !== 'upsert' || event.entity !== entity || !isEqual(event.data, { id: Number(id) })) return
    learning.current = readVersion(true).then(
      (version) => {
        known.current = version?.updateTime
      },
      () => {},
    )
  })
  const look = async () => {
    if (isCreateMode) return false
    // The user's own save may have changed the record.
    await draft?.settle()
    await learning.current
    const { id: _id, updateTime: version, ...status } = (await readVersion()) ?? {}
    if (!version || [draft?.stored.updateTime, known.current].includes(version)) return false
    draft?.followStatus(status)
    known.current = version
    warned.current = Date.now()
    setOutdated(draft?.stored.updateTime)
    return true
  }
  // A save updates `stored`, which ends the warning.
  return {
    isOutdated: !!outdated && outdated === draft?.stored.updateTime,
    isUnnoticed: () => isUnnoticed(warned.current),
    look,
  }
}

/** Says that changes wait for the server, as long as they do. */
function useServerAwayNotice() {
  const isAway = useDraftValue(({ isServerAway }) => isServerAway)
  useEffect(() => {
    if (!isAway) return
    const notice = notify({ text: t('ERP.SERVER_AWAY'), autoHideDuration: null })
    return () => closeNotice(notice)
  }, [isAway])
}

/**
 * Creates the draft as soon as its origin is known, and deletes it when the form closes. Later changes of the origin do
 * not replace the draft and its typed values: a new record gets its id while it is open, and a lock can be lost and
 * regained.
 */
function useCreateDraft<Origin>({ isCreateMode }: MaskConfig, drafts: Drafts<Origin>, from: Origin | undefined) {
  const client = useApolloClient()
  const { hold } = useDraftContext()
  const wanted = useStable(from)
  const latest = useLatest({ known: wanted, isNew: isCreateMode })
  const beginCreate = useLostCreates(drafts.entity, isCreateMode)
  const [origin, setOrigin] = useState(wanted)
  if (!origin && wanted) setOrigin(wanted)
  const [attempt, setAttempt] = useState(1)
  const [failed, setFailed] = useState(0)

  useEffect(() => {
    if (!origin) return
    let close: (() => void) | undefined
    let isOver = false
    drafts.create(client, origin).then(
      (first) => {
        let serverDraft = first
        let send = drafts.send(client, serverDraft)
        const drop = () => void drafts.remove(client, serverDraft.id).catch(() => {})
        if (isOver) return drop()
        let find = beginCreate()
        const draft = new Draft(serverDraft.data, {
          send: (change, rows) => {
            if (change.kind === 'save') find = beginCreate()
            return send(change, rows)
          },
          read: () => drafts.read(client, serverDraft.id),
          renew: async (unanswered) => {
            const { known = origin, isNew } = latest.current
            const id = unanswered && isNew ? await find(unanswered) : 'missing'
            if (id === 'unknown') throw new PerhapsStored()
            serverDraft = await drafts.create(client, id === 'missing' ? known : drafts.originOf(id))
            send = drafts.send(client, serverDraft)
            return serverDraft.data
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
  }, [client, drafts, origin, hold, attempt, latest, beginCreate])
  return { failed: failed === attempt, retry: () => setAttempt(attempt + 1) }
}
