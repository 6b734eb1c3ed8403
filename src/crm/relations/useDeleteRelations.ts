import type { DeleteResult } from '../../data/deleting.ts'
import { useReadRecords } from '../../data/readRecords.ts'
import { WHOLE_LIST } from '../../data/useDataProvider.ts'
import type { TableRecord } from '../../tables/grid/types.ts'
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
    async handler(ids): Promise<DeleteResult | undefined> {
      const halves = await read({ untyped: true, entity, data: ends, filter: halvesOf(partnerId) }, WHOLE_LIST)
      const result = await action.handler(ids)
      const reverses = (result?.deleted ?? []).flatMap((deleted) => {
        const half = halves.find(({ id }) => id === deleted)
        return (half && reverseOf(half, halves)?.id) ?? []
      })
      if (!result || !reverses.length) return result
      const { refused = [] } = (await action.handler(reverses)) ?? {}
      return { ...result, refused: [...result.refused, ...refused] }
    },
  }
}
