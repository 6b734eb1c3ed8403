import { useRef } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { permissionRules } from '../../data/permissions.ts'
import { type MaskConfig, maskOfStored } from '../../masks/mask.tsx'
import { type FormChange, type FormDefinition, type FormSaveResult, readRecord } from '../../masks/record/form.ts'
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

type Found = Awaited<ReturnType<NonNullable<FormSaveResult['find']>>>

/** Saves one entry for each chosen person. People whose entry was refused stay in the form. */
export function useBookForSeveral(mask: MaskConfig, form: FormDefinition) {
  const book = useUpsert(mask, form)
  const isForSeveral = useBooksForSeveral(mask)
  /** For each user whose answer was lost, the function that checks whether the server has stored the entry. */
  const lost = useRef(new Map<number, FormSaveResult['find']>())
  const bookFor = async (user: Person, change: FormChange, found?: Found): Promise<FormSaveResult> => {
    const values = { ...change.values, user, userId: user.id }
    if (found === 'unknown') return { failed: { error: new Error('The entry may be stored already.'), errors: [] } }
    const isStored = found && found !== 'missing'
    const { find, ...result } = await book({
      ...change,
      values,
      ...(isStored && { mask: maskOfStored(change.mask, found.id), stored: readRecord(form, found) }),
    })
    if (!isStored || result.saved) lost.current.set(user.id, find)
    return result
  }
  return async (change: FormChange): Promise<FormSaveResult> => {
    const users: Person[] = change.values.users ?? []
    if (!isForSeveral) return book(change)
    const found: (Found | undefined)[] = []
    // One after another, because each can ask a question.
    for (const { id, displayName } of users) found.push(await lost.current.get(id)?.(displayName))
    const results = await Promise.all(users.map((user, index) => bookFor(user, change, found[index])))
    const refused = results.find(({ failed }) => failed)
    if (!refused) return results[0]!
    const left = users.filter((_, index) => results[index]!.failed)
    // The form must know that an entry may be stored, to say so when it is discarded. The next attempt looks for it.
    const isLost = left.some(({ id }) => lost.current.get(id))
    return { ...refused, left: { users: left }, find: isLost ? async () => 'missing' : undefined }
  }
}
