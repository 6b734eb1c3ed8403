import { useRef } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { permissionRules } from '../../data/permissions.ts'
import { type MaskConfig, maskOfStored } from '../../masks/mask.tsx'
import { type FormChange, type FormDefinition, type FormSaveResult, readRecord } from '../../masks/record/form.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { useUpsert } from '../../masks/saving/useUpsert.ts'
import type { Person } from './projectTimeFields.ts'

export function useMayBookForOthers() {
  const user = useUser()
  return !!user && permissionRules.canEditTimeTracking(user)
}

/**
 * Whether a new entry is booked for all people chosen in the form. Entries made from an appointment depend on a
 * setting.
 */
export function useBooksForSeveral({ isCreateMode, params }: Pick<MaskConfig, 'isCreateMode' | 'params'>) {
  const mayBook = useMayBookForOthers()
  const { value: isWished } = useSetting(SettingsCatalogue.createTimeTrackingForOthers())
  return isCreateMode && mayBook && (params.createdFrom !== 'appointment' || isWished)
}

/** Saves one entry for each chosen person. People whose entry was refused stay in the form. */
export function useBookForSeveral(mask: MaskConfig, form: FormDefinition) {
  const book = useUpsert(mask, form)
  const isForSeveral = useBooksForSeveral(mask)
  /** The entries that were stored although their answer was lost. The next attempt changes them. */
  const found = useRef<FormValues[]>([])
  return async (change: FormChange): Promise<FormSaveResult> => {
    const users: Person[] = change.values.users ?? []
    if (!isForSeveral) return book(change)
    const results = await Promise.all(
      users.map((user) => {
        const values = { ...change.values, user, userId: user.id }
        const stored = found.current.find((entry) => entry.user?.id === user.id)
        return book(stored ? { mask: maskOfStored(mask, stored.id), values, stored } : { mask, values, stored: {} })
      }),
    )
    const refused = results.filter(({ failed }) => failed)
    if (!refused.length) return results[0]!
    const finds = refused.flatMap(({ find }) => find ?? [])
    const findAll = async () => {
      const answers: (FormValues | 'missing' | 'unknown')[] = []
      // One after another, because each can ask a question.
      for (const find of finds) answers.push(await find())
      if (answers.includes('unknown')) return 'unknown'
      const entries = answers.filter((answer) => typeof answer !== 'string')
      found.current.push(...entries.map((entry) => readRecord(form, entry)))
      return entries[0] ?? 'missing'
    }
    const left = { users: users.filter((_, index) => results[index]!.failed) }
    return { ...refused[0]!, left, find: finds.length ? findAll : undefined }
  }
}
