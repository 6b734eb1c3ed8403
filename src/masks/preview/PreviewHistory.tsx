import { useCallback, useEffect, useEffectEvent, useMemo } from 'react'
import { useEntityEvents } from '../../data/events.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import type { EntityType } from '../../model/index.ts'
import { useLeftBehind } from '../../ui/stack/LeftBehind.tsx'
import { useInputKeeper, useKeptInput } from '../../ui/stack/leaving.ts'
import { EntityHistory } from '../history/EntityHistory.tsx'
import {
  hasUnsentComment,
  type KeptComments,
  noComments,
  type UnsentComments,
  UnsentCommentsContext,
} from '../history/unsentComments.ts'
import { useMask } from '../mask.tsx'
import { tellGone } from './unsentChanges.tsx'

/** The history and the comments of a record. Not shown for several records. */
export function PreviewHistory() {
  const { entity, id, objectType } = useMask()
  const kept = useKeptComments()
  if (!entity || !id || !objectType) return null
  return (
    <UnsentCommentsContext value={kept}>
      <EntityHistory isCompact subject={{ entity, objectType, id }} />
    </UnsentCommentsContext>
  )
}

/** Keeps unsent comments until the user returns to the record. */
function useKeptComments(): KeptComments {
  const { entity, id, objectType } = useMask()
  const place = `comment on ${objectType} ${id}`
  const { input: unsent = noComments, get, keep } = useKeptInput<UnsentComments>(place, true)
  const { add, remove } = useLeftBehind()
  const changeUnsent = useCallback(
    (changes: Partial<UnsentComments>) => {
      const before = get() ?? noComments
      const after = { ...before, ...changes }
      const isBegun = hasUnsentComment(after)
      keep(after, isBegun)
      if (isBegun === hasUnsentComment(before)) return
      if (isBegun) add(place, <BegunComment entity={entity!} id={id!} place={place} />)
      else remove(place)
    },
    [get, keep, add, remove, entity, id, place],
  )
  return useMemo(() => ({ unsent, changeUnsent, getUnsent: () => get() ?? noComments }), [unsent, changeUnsent, get])
}

interface BegunProps {
  entity: EntityType
  id: number | string
  place: string
}

/**
 * Discards an unsent comment when its record is deleted, even if the user has left the record: it could never be sent,
 * and would ask before every reload. Shows its words if a colleague has deleted the record.
 */
function BegunComment({ entity, id, place }: BegunProps) {
  const { get, keep } = useInputKeeper<UnsentComments>(place)
  const { remove } = useLeftBehind()
  const discard = () => {
    keep(undefined)
    remove(place)
  }
  useEntityEvents((event) => {
    if (event.type === 'delete' && event.entity === entity && event.ids.map(String).includes(String(id))) discard()
  })
  const { data, pending, failed } = useDataProvider(
    { untyped: true, entity, data: { id: null }, filter: [{ id: { $eq: id } }], live: true, background: true },
    1,
  )
  const isGone = !pending && !failed && !data.length
  const onGone = useEffectEvent(() => {
    const { comment, correction } = get() ?? noComments
    tellGone({ comment, correction: correction?.text })
    discard()
  })
  useEffect(() => {
    if (isGone) onGone()
  }, [isGone])
  return null
}
