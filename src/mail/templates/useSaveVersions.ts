import { useRef } from 'react'
import { isPassing } from '../../data/apiClient.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { useDataMutation } from '../../data/save.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormChange, FormDefinition, FormSaveResult } from '../../masks/record/form.ts'
import { useUpsert } from '../../masks/saving/useUpsert.ts'
import { changedVersions, versionFields } from './versions.ts'

/**
 * Saves the other languages before the main one. The main one includes the files, which must not be sent again after a
 * refused language.
 */
export function useSaveVersions(mask: MaskConfig, form: FormDefinition) {
  const saveMain = useUpsert(mask, form)
  const read = useReadRecords()
  const [saveVersion] = useDataMutation({ untyped: true, entity: 'eMailTemplate', responseData: versionFields })
  /** The ids by language. If one language is refused, the next attempt must not create the others again. */
  const ids = useRef<Record<number, string>>({})
  const isUnanswered = useRef(false)

  /** The server may have stored languages although the answer was lost. */
  const findStored = async (id: unknown) => {
    const data = { id: null, childs: [{ id: null, languageCode: null }] } as const
    const [template] = await read({ untyped: true, entity: 'eMailTemplate', data, filter: [{ id: { $eq: id } }] }, 1)
    for (const version of template?.childs ?? []) ids.current[version.languageCode] = version.id
    isUnanswered.current = false
  }

  return async (change: FormChange): Promise<FormSaveResult> => {
    try {
      if (isUnanswered.current) await findStored(change.stored.id)
    } catch (error) {
      return { failed: { error: error as Error, errors: [] } }
    }
    const results = await Promise.all(
      changedVersions(change.values, change.stored).map(async (version) => {
        const result = await saveVersion({ id: ids.current[version.languageCode], ...version })
        if (result.saved) ids.current[version.languageCode] = result.saved.id
        else if (isPassing(result.failed.error)) isUnanswered.current = true
        return result
      }),
    )
    return results.find(({ failed }) => failed) ?? saveMain(change)
  }
}
