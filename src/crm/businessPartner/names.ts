import { filledIn } from '../../masks/record/fieldEffects.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { inOneLine } from '../contact/greeting.ts'

const join = (parts: unknown[], separator: string) => parts.filter(Boolean).join(separator)

/** The short name by which lists and pickers show a business partner. Of private people firm2 is the first name. */
export function shortName({ isPrivateCustomer, firm1, firm2, city }: FormValues) {
  const name = isPrivateCustomer ? join([firm2, firm1], ' ') : firm1
  if (name) return join([name, city], ', ')
  return city && !isPrivateCustomer ? '' : undefined
}

/** "Sehr geehrte Frau Dr. Abt". A company has none. */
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
