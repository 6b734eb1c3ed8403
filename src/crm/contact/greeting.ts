import type { ValuesOf } from '../../masks/record/values.ts'

/** The fields that the letter salutation depends on. */
export const SALUTATION_PARTS = ['salutation', 'titleExtension', 'firstName', 'name', 'nameExtension'] as const

/** Composes "Sehr geehrte Frau Dr. Abt,". Some salutations, such as "Hallo", are followed by the first name. */
export function contactGreeting({ salutation, titleExtension, firstName, name, nameExtension }: ValuesOf<'contact'>) {
  const usesFirstName = salutation && 'nameOrFirstName' in salutation && salutation.nameOrFirstName !== true
  const parts = [salutation?.standardletterSalutation, titleExtension, usesFirstName ? firstName : name, nameExtension]
  return `${inOneLine(parts)},`
}

/** Joins the existing parts with single spaces. */
export const inOneLine = (parts: unknown[]) =>
  parts
    .filter(Boolean)
    .join(' ')
    .trim()
    .replace(/\s{2,}/g, ' ')
