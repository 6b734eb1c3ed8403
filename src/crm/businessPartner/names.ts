import type { FieldEffect } from '../../masks/fieldEffects.ts'

type Partner = 'customer' | 'supplier'

const join = (parts: unknown[], separator: string) => parts.filter(Boolean).join(separator)

/** The short name by which lists and pickers show a business partner. For private people firm2 is the first name. */
export const shortName: FieldEffect<Partner> = (_value, _previous, { values, isDirty }) => {
  if (!isDirty('firm1', 'firm2', 'city')) return undefined
  const { isPrivateCustomer, firm1, firm2, city } = values
  if (!isPrivateCustomer) return { name: !firm1 && !city ? undefined : firm1 ? join([firm1, city], ', ') : '' }
  const person = join([firm2, firm1], ' ')
  return { name: person ? join([person, city], ', ') : undefined }
}

/** "Sehr geehrte Frau Dr. Abt"; a company has none. */
export const letterSalutation: FieldEffect<Partner> = (_value, _previous, { values, isDirty }) => {
  if (!isDirty('titleExtension', 'salutation', 'firm1')) return undefined
  const { isPrivateCustomer, salutation, titleExtension, firm1 } = values
  if (!isPrivateCustomer) return { letterSalutation: undefined }
  const text = [salutation?.standardletterSalutation, titleExtension, firm1].map((part) => part ?? '').join(' ')
  return { letterSalutation: text.trim().replace(/\s{2,}/g, ' ') }
}
