import { useCallback } from 'react'
import { isPassing } from '../../data/apiClient.tsx'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { WHOLE_LIST } from '../../data/useDataProvider.ts'
import { t } from '../../i18n/texts.ts'
import { each } from '../../lib/each.ts'
import { type DocumentKind, documentKinds } from '../../model/documentKinds.ts'
import { entityDefinitions } from '../../model/index.ts'
import { recordKinds } from '../../model/kinds.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { useLostCreates } from '../saving/lostCreates.ts'

interface Conversion {
  source: DocumentKind
  ids: readonly (number | string)[]
  /** Whether the user knows that documents are closed, so that they were probably converted before. */
  isRepeated?: boolean
}

interface Converted {
  refusals: string[]
  id?: number
}

/** The conversions without an answer yet. If the user closes the dialog and tries again, they get the same answer. */
const coming = new Map<string, Promise<Converted | undefined>>()
/** The conversions that the server may have made although its answer was lost. */
const lost = new Set<string>()

/** Whether a conversion closes its documents, which tells that it was made. Copies and invoices stay open. */
const closes = (source: DocumentKind, target: DocumentKind) =>
  source !== target && 'isClosed' in entityDefinitions[source].fieldDefinitions

/**
 * Lets the server convert documents into a new one of the same or another kind. Returns the reasons if it refuses. A
 * repeated conversion asks first.
 */
export function useErpObjectConversion(target: DocumentKind) {
  const { emit } = useEntityEventsContext()
  const isStillWanted = useConfirmFinished(target)
  const beginCreate = useLostCreates(target, false)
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
      const key = JSON.stringify(request)
      const send = async () => {
        if (!isRepeated && !(await isStillWanted({ source, ids }))) return undefined
        // If the documents were already closed, their state does not show whether the lost conversion was made.
        const stateShowsIt = !isRepeated && closes(source, target)
        if (!stateShowsIt && lost.has(key) && (await beginCreate()({})) === 'unknown') return undefined
        lost.delete(key)
        const { saved, failed } = await convert({ request })
        if (failed && isPassing(failed.error)) lost.add(key)
        // The error is already shown.
        if (!saved) return undefined
        const refusals = ((saved.errors ?? []) as AnyRecord[]).map(({ data, property }): string => data ?? property)
        if (!refusals.length) emit({ type: 'upsert', entity: target })
        return { refusals, id: saved.bzObject?.id as number | undefined }
      }
      const answer = coming.get(key) ?? send().finally(() => coming.delete(key))
      coming.set(key, answer)
      return answer
    },
    [convert, emit, isStillWanted, beginCreate, target],
  )
}

/** Returns a function that asks if a colleague has converted the documents while the user was deciding. */
function useConfirmFinished(target: DocumentKind) {
  const read = useReadRecords()
  const { confirm } = useDialogs()
  return useCallback(
    async ({ source, ids }: Conversion) => {
      if (!closes(source, target)) return true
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
