import { useReadRecords } from '../../data/readRecords.ts'
import { useDataMutation } from '../../data/save.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormChange, FormDefinition, FormSaveResult } from '../../masks/record/form.ts'
import type { FormValues } from '../../masks/record/values.ts'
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
  /** The ids of the stored languages. An earlier attempt may have stored some, so they must not be created again. */
  const storedIds = async (id: unknown): Promise<Record<number, string>> => {
    const data = { id: null, childs: [{ id: null, languageCode: null }] } as const
    const [template] = await read({ untyped: true, entity: 'eMailTemplate', data, filter: [{ id: { $eq: id } }] }, 1)
    return Object.fromEntries((template?.childs ?? []).map((one: FormValues) => [one.languageCode, one.id]))
  }

  return async (change: FormChange): Promise<FormSaveResult> => {
    const versions = changedVersions(change.values, change.stored)
    try {
      const ids = versions.some(({ id }) => !id) ? await storedIds(change.stored.id) : {}
      const results = await Promise.all(
        versions.map((version) => saveVersion({ id: ids[version.languageCode], ...version })),
      )
      return results.find(({ failed }) => failed) ?? saveMain(change)
    } catch (error) {
      return { failed: { error: error as Error, errors: [] } }
    }
  }
}
