/*
 * Saves a relation between two companies, which is stored as one record per direction. `holder`
 * reads the stored pair afresh and hands it to `follow`, and `send` then either creates the
 * relation or writes what differs from that pair. When a create fails in a way that `isPassing`
 * accepts, its result carries a `find` function that can look for the record later. A relation
 * found that way continues through `change`.
 */
import { notifyOnce } from '../../core/notify.ts'
import { isPassing } from '../../data/apiClient.tsx'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { useDataMutation } from '../../data/save.ts'
import { WHOLE_LIST } from '../../data/useDataProvider.ts'
import { t } from '../../i18n/texts.ts'
import type { FormSaveResult } from '../../masks/record/form.ts'
import { useLostCreates } from '../../masks/saving/lostCreates.ts'
import type { Change } from '../../masks/saving/recordEditor.ts'
import { changesOf, directionOf, pairOf, type RelationPair } from './relationPair.ts'
import { type RelationRequest, relationsOf } from './useRelationFormData.ts'

const entity = 'addressConnection'

/** Returns functions that look for a colleague's change and save both directions of a relation. */
export function useSaveRelation({ isCreateMode, businessPartnerId, relationId }: RelationRequest) {
  const [upsert] = useDataMutation({ entity, responseData: { id: null } })
  const read = useReadRecords()
  const { emit } = useEntityEventsContext()
  const beginCreate = useLostCreates(entity, isCreateMode)
  // Reads all relations of the company, because `pairOf` needs both directions to build one pair.
  const readPair = async (id?: number) =>
    pairOf(id, await read({ untyped: true, ...relationsOf(businessPartnerId) }, WHOLE_LIST))

  /** Relations have no lock, so the stored one is read again before each save. */
  async function holder(follow: (stored: RelationPair) => void) {
    if (!isCreateMode) {
      // A failed read becomes 'unknown' so that it isn't taken for a deleted relation. Only a read
      // that succeeds without finding the pair shows the message; both cases return undefined and
      // don't reach `follow`.
      const stored = await readPair(relationId).catch(() => 'unknown' as const)
      if (!stored) notifyOnce({ text: t('MASK.RECORD_DELETED'), variant: 'error' })
      if (!stored || stored === 'unknown') return undefined
      follow(stored)
    }
    return { locked: false }
  }

  async function create(pair: RelationPair): Promise<FormSaveResult> {
    const { businessPartnerA, businessPartnerB, type, reverseType } = pair
    const sent = directionOf(businessPartnerA, businessPartnerB, type)
    const find = beginCreate()
    // The server creates the reverse direction itself.
    const result = await upsert(sent, { arguments: { reverseConnectionId: reverseType?.id } })
    // A success or a lasting failure is final and goes back without `find`.
    if (!result.failed || !isPassing(result.failed.error)) return result
    return {
      ...result,
      find: async () => {
        const id = await find(sent)
        if (typeof id !== 'number') return id
        const stored = await readPair(id).catch(() => undefined)
        if (!stored) return 'unknown'
        emit({ type: 'upsert', entity, isNew: true, data: { id } })
        return stored
      },
    }
  }

  async function change(pair: RelationPair, stored: RelationPair): Promise<FormSaveResult> {
    // The two directions are compared separately, so a direction without changes sends no request.
    const { forward, reverse } = changesOf(pair, stored)
    for (const [id, changes] of [
      [stored.id, forward],
      [stored.reverseId, reverse],
    ] as const) {
      // Runs in sequence and stops at the first failure, so the reverse isn't sent if the forward
      // direction failed. Without a stored id, the changes go out with no `id` key.
      const result = Object.keys(changes).length ? await upsert({ ...(id && { id }), ...changes }) : undefined
      if (result?.failed) return result
    }
    return { saved: { id: stored.id } }
  }

  // With `foundId` set, the lost create did arrive, so even in create mode the values are sent as
  // a change instead of creating the relation twice.
  const send = ({ values, stored, foundId }: Change) =>
    isCreateMode && foundId === undefined ? create(values) : change(values, stored)
  return { holder, send }
}
