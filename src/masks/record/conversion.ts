import { useCallback } from 'react'
import { useEntityEventsContext } from '../../data/events.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import type { EntityType } from '../../model/index.ts'

/** What the server calls the documents of the trade. */
const documentTypes = {
  calculation: 'KALKULATION',
  offer: 'ANGEBOT',
  contract: 'AUFTRAG',
  deliveryNote: 'LIEFERSCHEIN',
  invoice: 'RECHNUNG',
} as const
export type TradeDocument = keyof typeof documentTypes

/** What can be made of a document besides a copy. */
export const conversionTargets: Partial<Record<EntityType, readonly TradeDocument[]>> = {
  offer: ['contract', 'calculation', 'invoice'],
  contract: ['offer', 'calculation', 'invoice'],
  calculation: ['offer', 'deliveryNote', 'invoice'],
  deliveryNote: ['offer', 'calculation', 'invoice'],
  invoice: ['offer', 'calculation', 'deliveryNote'],
}

interface Conversion {
  source: TradeDocument
  ids: readonly (number | string)[]
  target: TradeDocument
}

/** Lets the server make a document of the same or another kind out of others. It says why when it does not. */
export function useErpObjectConversion() {
  const { emit } = useEntityEventsContext()
  const [convert] = useDataMutation({
    untyped: true,
    entity: 'bzObjectConversionResult',
    wrapInput: false,
    responseData: {
      bzObject: Object.fromEntries(Object.keys(documentTypes).map((entity) => [entity, { id: null }])),
      errors: [{ property: null, data: null }],
    },
  })
  return useCallback(
    async ({ source, ids, target }: Conversion) => {
      const { saved } = await convert({
        request: {
          sourceBzObjectType: documentTypes[source],
          sourceBzObjectCodes: ids,
          targetBzObjectType: documentTypes[target],
        },
      })
      // What went wrong on the way has been told.
      if (!saved) return undefined
      const refusals = ((saved.errors ?? []) as AnyRecord[]).map(({ data, property }): string => data ?? property)
      if (!refusals.length) emit({ type: 'upsert', entity: target })
      return { refusals, id: saved.bzObject?.id as number | undefined }
    },
    [convert, emit],
  )
}
