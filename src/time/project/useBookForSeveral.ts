import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { permissionRules } from '../../data/permissions.ts'
import type { MaskConfig } from '../../masks/mask.tsx'
import type { FormChange, FormDefinition, FormSaveResult } from '../../masks/record/form.ts'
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
  return async (change: FormChange): Promise<FormSaveResult> => {
    const users: Person[] = change.values.users ?? []
    if (!isForSeveral) return book(change)
    const results = await Promise.all(
      users.map((user) => book({ ...change, values: { ...change.values, user, userId: user.id } })),
    )
    const failed = results.find((result) => result.failed)?.failed
    if (!failed) return results[0]!
    // The next attempt does not look for entries whose answer was lost: it asks before the same time is booked twice.
    return { failed, left: { users: users.filter((_, index) => results[index]!.failed) } }
  }
}
