import { filledIn } from '../../masks/record/fieldEffects.ts'
import type { ValuesOf } from '../../masks/record/values.ts'

/** Composes "Sehr geehrte Frau Dr. Abt,". Some salutations, such as "Hallo", are followed by the first name. */
export function contactGreeting({ salutation, titleExtension, firstName, name, nameExtension }: ValuesOf<'contact'>) {
  const usesFirstName = salutation && 'nameOrFirstName' in salutation && salutation.nameOrFirstName !== true
  const parts = [salutation?.standardletterSalutation, titleExtension, usesFirstName ? firstName : name, nameExtension]
  return `${inOneLine(parts)},`
}

/** Updates the letter salutation with the fields it is composed of. */
const greeting = filledIn('letterSalutation', contactGreeting)
export const greetingEffects = {
  salutation: greeting,
  titleExtension: greeting,
  firstName: greeting,
  name: greeting,
  nameExtension: greeting,
}

/** Joins the existing parts with single spaces. */
export const inOneLine = (parts: unknown[]) =>
  parts
    .filter(Boolean)
    .join(' ')
    .trim()
    .replace(/\s{2,}/g, ' ')
