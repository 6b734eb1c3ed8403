import { useCallback } from 'react'
import { useEntityEventsContext } from '../../data/events.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { each } from '../../lib/each.ts'
import { type DocumentKind, documentKinds } from '../../model/documentKinds.ts'
import { recordKinds } from '../../model/kinds.ts'

interface Conversion {
  source: DocumentKind
  ids: readonly (number | string)[]
  target: DocumentKind
}

/** Lets the server convert documents into a new one of the same or another kind. Returns the reasons if it refuses. */
export function useErpObjectConversion() {
  const { emit } = useEntityEventsContext()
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
    async ({ source, ids, target }: Conversion) => {
      const { saved } = await convert({
        request: {
          sourceBzObjectType: recordKinds[source].objectType,
          sourceBzObjectCodes: ids,
          targetBzObjectType: recordKinds[target].objectType,
        },
      })
      // The error is already shown.
      if (!saved) return undefined
      const refusals = ((saved.errors ?? []) as AnyRecord[]).map(({ data, property }): string => data ?? property)
      if (!refusals.length) emit({ type: 'upsert', entity: target })
      return { refusals, id: saved.bzObject?.id as number | undefined }
    },
    [convert, emit],
  )
}
