import { useCallback, useRef } from 'react'
import { isPassing } from '../../data/apiClient.tsx'
import { useEntityEventsContext } from '../../data/events.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { entityName } from '../../i18n/texts.ts'
import { each } from '../../lib/each.ts'
import { isEqual } from '../../lib/equal.ts'
import { type DocumentKind, documentKinds } from '../../model/documentKinds.ts'
import { recordKinds } from '../../model/kinds.ts'
import { useLostCreates } from '../saving/lostCreates.ts'

interface Conversion {
  source: DocumentKind
  ids: readonly (number | string)[]
}

/**
 * Lets the server convert documents into a new one of the same or another kind. Returns the reasons if it refuses.
 * `isComing` is set as soon as the user can begin a conversion.
 */
export function useErpObjectConversion(target: DocumentKind, isComing = true) {
  const { emit } = useEntityEventsContext()
  const beginCreate = useLostCreates(target, isComing)
  const unanswered = useRef<{ request: object; find: ReturnType<typeof beginCreate> }>(undefined)
  const [convert] = useDataMutation({
    untyped: true,
    entity: 'bzObjectConversionResult',
    wrapInput: false,
    responseData: {
      bzObject: each(documentKinds, { id: null }),
      errors: [{ property: null, data: null }],
    },
  })
  return useCallback(
    async ({ source, ids }: Conversion) => {
      const request = {
        sourceBzObjectType: recordKinds[source].objectType,
        sourceBzObjectCodes: ids,
        targetBzObjectType: recordKinds[target].objectType,
      }
      // Looks for the document of an earlier attempt, so that it is not created twice. Its values are unknown, so any
      // document that was created since counts.
      const earlier = isEqual(unanswered.current?.request, request) ? unanswered.current : undefined
      const found = await earlier?.find({}, entityName(target))
      if (found && found !== 'missing') return undefined
      const find = beginCreate()
      const { saved, failed } = await convert({ request })
      unanswered.current = failed && isPassing(failed.error) ? { request, find } : undefined
      // The error is already shown.
      if (!saved) return undefined
      const refusals = ((saved.errors ?? []) as AnyRecord[]).map(({ data, property }): string => data ?? property)
      if (!refusals.length) emit({ type: 'upsert', entity: target })
      return { refusals, id: saved.bzObject?.id as number | undefined }
    },
    [convert, emit, beginCreate, target],
  )
}
