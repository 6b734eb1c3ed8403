import { expect, it } from 'vitest'
import type { MaskConfig } from '../../masks/mask.tsx'
import { contactForm } from './contactForm.ts'
import { emailPatterns } from './emailSuggestions.ts'
import { letterSalutation } from './letterSalutation.ts'

it('proposes the usual addresses in the domain of the company', () => {
  const jorg = { firstname: 'Jörg ', lastname: 'Müller-Lüdenscheid' }
  expect(emailPatterns(jorg, 'info@firma.example').map((address) => address.replace('@firma.example', ''))).toEqual([
    'joerg',
    'j.mueller-luedenscheid',
    'joerg.mueller-luedenscheid',
    'jmueller-luedenscheid',
    'jm',
    'mueller-luedenscheid',
  ])
  expect(emailPatterns({ lastname: 'Abt' }, 'info@firma.example')).toEqual(['abt@firma.example'])
  expect(emailPatterns(jorg, 'keine Adresse')).toEqual([])
})

it.each([
  [
    { salutation: { standardletterSalutation: 'Sehr geehrte Frau' }, titleExtension: 'Dr.', name: 'Abt' },
    'Sehr geehrte Frau Dr. Abt,',
  ],
  [
    { salutation: { standardletterSalutation: 'Hallo', nameOrFirstName: false }, firstName: 'Ina', name: 'Abt' },
    'Hallo Ina,',
  ],
  [{}, ','],
])('greets %j with "%s"', (contact, greeting) => expect(letterSalutation(contact)).toBe(greeting))

it('clears a stored birthday, and names none for a new contact', () => {
  const template = { entity: 'supplier', id: 3 } as const
  const inputOf = (birthdayDate: unknown, isEditMode: boolean) =>
    contactForm.input!(
      { name: 'Abt', birthdayDate },
      { mask: { template, isEditMode } as MaskConfig, values: {}, stored: {} },
    )
  const others = { name: 'Abt', businessPartnerType: 'LIEFERANT' }
  expect(inputOf('', true)).toEqual({ ...others, birthdayDate: null })
  expect(inputOf('', false)).toEqual(others)
  expect(inputOf(undefined, true)).toEqual(others)
})
