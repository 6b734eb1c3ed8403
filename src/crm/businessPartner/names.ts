import type { FieldEffect } from '../../masks/record/fieldEffects.ts'
import { inOneLine } from '../contact/greeting.ts'
import { isTakenBack } from '../isTakenBack.ts'

type Effect = FieldEffect<'customer' | 'supplier'>

const join = (parts: unknown[], separator: string) => parts.filter(Boolean).join(separator)

/** Composes the short name that lists and pickers show. For private customers `firm2` is the first name. */
export const shortName: Effect = (_value, _previous, { values, stored }) => {
  if (stored.name && isTakenBack(['firm1', 'firm2', 'city'], values, stored)) return { name: stored.name }
  const { isPrivateCustomer, firm1, firm2, city } = values
  const name = isPrivateCustomer ? join([firm2, firm1], ' ') : firm1
  if (name) return { name: join([name, city], ', ') }
  return { name: city && !isPrivateCustomer ? '' : undefined }
}

/** Composes "Sehr geehrte Frau Dr. Abt". Companies have no letter salutation. */
export const partnerGreeting: Effect = (_value, _previous, { values, stored }) => {
  if (isTakenBack(['titleExtension', 'salutation', 'firm1'], values, stored))
    return { letterSalutation: stored.letterSalutation }
  const { isPrivateCustomer, salutation, titleExtension, firm1 } = values
  if (!isPrivateCustomer) return { letterSalutation: undefined }
  return { letterSalutation: inOneLine([salutation?.standardletterSalutation, titleExtension, firm1]) }
}

export const joinedNames: Effect = (...change) => ({ ...shortName(...change), ...partnerGreeting(...change) })
