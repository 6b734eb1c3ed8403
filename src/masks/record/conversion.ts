import { useCallback } from 'react'
import { isPassing } from '../../data/apiClient.tsx'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { WHOLE_LIST } from '../../data/useDataProvider.ts'
import { entityName, t } from '../../i18n/texts.ts'
import { each } from '../../lib/each.ts'
import { isEqual } from '../../lib/equal.ts'
import { type DocumentKind, documentKinds } from '../../model/documentKinds.ts'
import { entityDefinitions } from '../../model/index.ts'
import { recordKinds } from '../../model/kinds.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { useInputKeeper } from '../../ui/stack/leaving.ts'
import { useLostCreates } from '../saving/lostCreates.ts'

interface Conversion {
  source: DocumentKind
  ids: readonly (number | string)[]
  /** Whether the user knows that documents are closed, so that they were probably converted before. */
  isRepeated?: boolean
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
  const isStillWanted = useConfirmFinished(target)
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
    ({ source, ids, isRepeated }: Conversion) => {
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
        if (!found && !isRepeated && !(await isStillWanted({ source, ids }))) {
          keep()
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
    [convert, emit, beginCreate, isStillWanted, target, attempts],
  )
}

/** Returns a function that asks if a colleague has converted the documents while the user was deciding. */
function useConfirmFinished(target: DocumentKind) {
  const read = useReadRecords()
  const { confirm } = useDialogs()
  return useCallback(
    async ({ source, ids }: Conversion) => {
      if (source === target || !('isClosed' in entityDefinitions[source].fieldDefinitions)) return true
      const number = recordKinds[source].number ?? 'number'
      const data = { id: null, [number]: null, isClosed: null }
      const filter = [{ id: { $in: [...ids] } }]
      const request = { untyped: true, entity: source, data, filter, background: true } as const
      // Without an answer, the conversion fails and says so.
      const documents = await read(request, WHOLE_LIST).catch(() => [])
      const finished = documents.filter(({ isClosed }) => isClosed)
      if (!finished.length) return true
      return confirm({
        title: t('DIALOG.CONVERT.TITLE'),
        description: t('COMMON.CONVERT_FINISHED', { numbers: finished.map((one) => one[number]).join(', ') }),
        cancelLabel: t('MFA.CANCEL'),
        confirmLabel: t('MASK.CONVERT'),
      })
    },
    [read, confirm, target],
  )
}
