import { filledIn } from '../../masks/record/fieldEffects.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { inOneLine } from '../contact/greeting.ts'

const join = (parts: (string | null | undefined)[], separator: string) =>
  parts
    .map((part) => part?.trim())
    .filter(Boolean)
    .join(separator)

/** Composes the short name that lists and pickers show. For private customers `firm2` is the first name. */
export function shortName({ isPrivateCustomer, firm1, firm2, city }: FormValues) {
  const name = isPrivateCustomer ? join([firm2, firm1], ' ') : firm1
  if (name) return join([name, city], ', ')
  return city && !isPrivateCustomer ? '' : undefined
}

/** Composes "Sehr geehrte Frau Dr. Abt". Companies have no letter salutation. */
export const partnerGreeting = ({ isPrivateCustomer, salutation, titleExtension, firm1 }: FormValues) =>
  isPrivateCustomer ? inOneLine([salutation?.standardletterSalutation, titleExtension, firm1]) : undefined

const name = filledIn('name', shortName)
const letterSalutation = filledIn('letterSalutation', partnerGreeting)
const both: typeof name & typeof letterSalutation = (...change) => ({
  ...name(...change),
  ...letterSalutation(...change),
})

export const nameEffects = {
  isPrivateCustomer: both,
  firm1: both,
  firm2: name,
  city: name,
  titleExtension: letterSalutation,
  salutation: letterSalutation,
}
