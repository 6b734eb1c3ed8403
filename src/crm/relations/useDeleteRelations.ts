import { useReadRecords } from '../../data/readRecords.ts'
import { WHOLE_LIST } from '../../data/useDataProvider.ts'
import type { TableRecord } from '../../tables/columns.ts'
import { useDeleteEntityAction } from '../../tables/useDeleteEntityAction.ts'
import type { RemoveAction } from '../../tables/view/types.ts'
import { ends, halvesOf, reverseOf } from './relationPair.ts'

const entity = 'addressConnection'

/** Deletes relations of a company in both directions, which the server stores separately. */
export function useDeleteRelations(partnerId: number, selected: readonly TableRecord[]): RemoveAction {
  const action = useDeleteEntityAction({ entityType: entity, selected })
  const read = useReadRecords()
  return {
    ...action,
    async handler(ids = selected.map(({ id }) => id)) {
      const halves = await read({ untyped: true, entity, data: ends, filter: halvesOf(partnerId) }, WHOLE_LIST)
      const reverses = halves.filter(({ id }) => ids.includes(id)).flatMap((half) => reverseOf(half, halves)?.id ?? [])
      // One request, so that a lost connection never leaves one direction.
      const result = await action.handler([...new Set([...ids, ...reverses])])
      return result && { ...result, deleted: result.deleted.filter((id) => ids.includes(id)) }
    },
  }
}
