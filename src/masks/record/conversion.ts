import { useCallback } from 'react'
import { isPassing } from '../../data/apiClient.tsx'
import { useEntityEventsContext } from '../../data/events.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { entityName } from '../../i18n/texts.ts'
import { each } from '../../lib/each.ts'
import { isEqual } from '../../lib/equal.ts'
import { type DocumentKind, documentKinds } from '../../model/documentKinds.ts'
import { recordKinds } from '../../model/kinds.ts'
import { useInputKeeper } from '../../ui/stack/leaving.ts'
import { useLostCreates } from '../saving/lostCreates.ts'

interface Conversion {
  source: DocumentKind
  ids: readonly (number | string)[]
}

interface Attempt {
  request: object
  /** Set while the server has not answered. */
  answer?: Promise<Converted | undefined>
  /** Looks for the new document if the answer was lost. */
  find?: ReturnType<ReturnType<typeof useLostCreates>>
}

interface Converted {
  refusals: string[]
  id?: number
}

/**
 * Lets the server convert documents into a new one of the same or another kind. Returns the reasons if it refuses.
 * `isComing` is set as soon as the user can begin a conversion.
 */
export function useErpObjectConversion(target: DocumentKind, isComing = true) {
  const { emit } = useEntityEventsContext()
  const beginCreate = useLostCreates(target, isComing)
  // Kept, because the user can close the dialog, leave the page or convert another document before they try again.
  const attempts = useInputKeeper<Attempt[]>(`conversion to ${target}`)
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
    ({ source, ids }: Conversion) => {
      const request = {
        sourceBzObjectType: recordKinds[source].objectType,
        sourceBzObjectCodes: ids,
        targetBzObjectType: recordKinds[target].objectType,
      }
      const isSame = (attempt: Attempt) => isEqual(attempt.request, request)
      const earlier = attempts.get()?.find(isSame)
      const keep = (attempt?: Attempt) => {
        const others = attempts.get()?.filter((other) => !isSame(other)) ?? []
        attempts.keep(attempt ? [...others, attempt] : others, false)
      }
      // The user has tried again, because the server is slow.
      if (earlier?.answer) return earlier.answer

      const attempt = async () => {
        // Looks for the document of an earlier attempt, so that it is not created twice. Its values are unknown, so any
        // document that was created since counts.
        const found = await earlier?.find?.({}, entityName(target))
        if (found && found !== 'missing') {
          keep(earlier)
          return undefined
        }
        const find = beginCreate()
        const { saved, failed } = await convert({ request })
        keep(failed && isPassing(failed.error) ? { request, find } : undefined)
        // The error is already shown.
        if (!saved) return undefined
        const refusals = ((saved.errors ?? []) as AnyRecord[]).map(({ data, property }): string => data ?? property)
        if (!refusals.length) emit({ type: 'upsert', entity: target })
        return { refusals, id: saved.bzObject?.id as number | undefined }
      }
      const answer = attempt()
      keep({ request, answer })
      return answer
    },
    [convert, emit, beginCreate, target, attempts],
  )
}
