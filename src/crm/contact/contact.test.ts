/*
 * Tests the address suggestions, the letter salutation and the defaults of a new contact. The
 * address patterns and the greeting are checked by calling functions directly. The other tests
 * render hooks in a sandbox session, wait until the answers have arrived, and stop the session at
 * the end. Records and faults have to be in the sandbox before the hook is rendered, because
 * rendering sends the requests.
 */
import { renderHook, waitFor } from '@testing-library/react'
import { expect, it, vi } from 'vitest'
import { startTestSession } from '../../data/testSession.tsx'
import { useMaskConfig } from '../../masks/mask.tsx'
import { effectsOfChange } from '../../masks/record/fieldEffects.ts'
import { effectsOf } from '../../masks/record/linkedRecords.ts'
import { useNewRecord } from '../../masks/record/useNewRecord.ts'
import { contactFields } from './contactFields.ts'
import { contactForm } from './contactForm.ts'
import { emailPatterns, useContactEmailSuggestions } from './emailSuggestions.ts'
import { contactGreeting } from './greeting.ts'
import { partnerOf } from './partner.ts'

it("suggests common addresses with the company's domain", () => {
  // The trailing blank has to vanish while the hyphen stays: the names become "joerg" and
  // "mueller-luedenscheid", whose initials give "jm".
  const jorg = { firstname: 'Jörg ', lastname: 'Müller-Lüdenscheid' }
  expect(emailPatterns(jorg, 'info@firma.example').map((address) => address.replace('@firma.example', ''))).toEqual([
    'joerg',
    'j.mueller-luedenscheid',
    'joerg.mueller-luedenscheid',
    'jmueller-luedenscheid',
    'jm',
    'mueller-luedenscheid',
  ])
  // The four combined forms need both names, so a last name alone leaves one address.
  expect(emailPatterns({ lastname: 'Abt' }, 'info@firma.example')).toEqual(['abt@firma.example'])
  // "ş" and "á" lose their accents through the NFD split, whereas "ł", "ı" and "ø" have no such
  // split and need the `LETTERS` table. Cyrillic letters are dropped, which leaves no local part
  // and thus no address.
  const foreign = ['Ayşe', 'Seán', 'Łukasz', 'Işıl', 'Søren', 'Иван']
  expect(foreign.map((firstname) => emailPatterns({ firstname }, 'info@firma.example')[0])).toEqual([
    'ayse@firma.example',
    'sean@firma.example',
    'lukasz@firma.example',
    'isil@firma.example',
    'soeren@firma.example',
    undefined,
  ])
  // Without an "@" there is no domain to build on, so the list stays empty even though both names
  // are known.
  expect(emailPatterns(jorg, 'keine Adresse')).toEqual([])
})

it("keeps the domain of the colleagues' addresses", async () => {
  const { sandbox, wrapper, stop } = await startTestSession()
  // The domain contains umlauts, as does the last name used below, so the test can tell the two
  // treatments apart: "oeztuerk" before the "@", "öztürk" after it.
  const colleague = { sdObjType: 'KUNDE', geschaeftspartnerCode: 90_000, eMail: 'eva.abt@öztürk.example' }
  sandbox.controls.put('customer', { code: 90_000, name: 'Öztürk' })
  sandbox.controls.put('contact', { code: 90_001, ...colleague })
  const partner = partnerOf({ entity: 'customer', id: 90_000 })
  const { result } = renderHook(() => useContactEmailSuggestions({ firstname: 'Jörg', lastname: 'Öztürk', partner }), {
    wrapper,
  })
  // The customer is stored without an address, so the common patterns add nothing and the single
  // option is the server's suggestion.
  await waitFor(() => expect(result.current.options).toEqual(['joerg.oeztuerk@öztürk.example']))
  await stop()
})

// A salutation without `nameOrFirstName` is followed by the last name, one with the value false by
// the first name. An empty contact has no parts to join, so just the comma remains.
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
])('greets %j with "%s"', (contact, greeting) => expect(contactGreeting(contact)).toBe(greeting))

// The text follows a change only while it matches what the old values compose. Here they give
// "Hallo Ina,", so a new first name updates it, whereas "Liebe Frau Abt," differs from it and is
// kept.
it.each([
  ['Hallo Ina,', { name: 'Berg' }, 'Hallo Ina,'],
  ['Hallo Ina,', { firstName: 'Ida' }, 'Hallo Ida,'],
  ['Liebe Frau Abt,', { name: 'Berg' }, 'Liebe Frau Abt,'],
])('"%s" of a stored contact with %j becomes "%s"', (letterSalutation, changed, expected) => {
  const hello = { id: 3, standardletterSalutation: 'Hallo', nameOrFirstName: false }
  // Reduces the salutation to the fields that the form loads. If `nameOrFirstName` were not among
  // them, the greeting would use the last name and the second case could not yield "Hallo Ida,".
  const loaded = Object.entries(hello).filter(([field]) => field in contactFields.salutation)
  const before = { salutation: Object.fromEntries(loaded), firstName: 'Ina', name: 'Abt', letterSalutation }
  const change = { values: { ...before, ...changed }, before }
  const caused = effectsOfChange(effectsOf(contactForm), Object.keys(changed)[0]!, change)
  expect({ ...before, ...Object.fromEntries(caused) }.letterSalutation).toBe(expected)
})

it.each([
  ['first contact becomes the main contact once the server has answered', { delay: 300 }, true],
  ['form is ready even if the server refuses to answer', { delay: 300, status: 500 }, false],
])('the %s', async (_, fault, isMainContact) => {
  const { sandbox, wrapper, stop } = await startTestSession()
  sandbox.controls.put('customer', { code: 90_000, name: 'Neu' })
  sandbox.controls.fault({ on: 'getAnsprechpartner', times: 9, ...fault })
  // Keeps the expected error out of the test output and records the calls that are counted below.
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const template = { entity: 'customer', id: 90_000 } as const
  const { result } = renderHook(
    () => useNewRecord(contactForm, useMaskConfig({ entity: 'contact', id: 'new', template })),
    { wrapper },
  )
  // Waiting for the pending state first ensures that the next check sees the value before the
  // answer, when it has to be undefined and not a premature false.
  await waitFor(() => expect(result.current?.isComing).toBe(true))
  expect(result.current.values.isMainContact).toBeUndefined()
  // The longer timeout exceeds the default of one second in `waitFor`, which a delayed and failing
  // request could use up.
  await waitFor(() => expect(result.current.isComing).toBe(false), { timeout: 5000 })
  expect(result.current.values.isMainContact).toBe(isMainContact)
  expect(log.mock.calls.length > 0).toBe('status' in fault)
  await stop()
})

it('a new contact who is a woman is greeted as one', async () => {
  const { wrapper, stop } = await startTestSession()
  const template = { entity: 'customer', id: 1 } as const
  // Parameters are texts, and `presetFields` holds JSON. It supplies the last name and title,
  // while the salutation has to come from the server.
  const params = { isFemale: 'true', presetFields: '{"name":"Abt","titleExtension":"Dr."}' }
  const { result } = renderHook(
    () => useNewRecord(contactForm, useMaskConfig({ entity: 'contact', id: 'new', template, params })),
    { wrapper },
  )
  // The greeting depends on the loaded salutation, so it can be checked only after the pending
  // defaults have arrived.
  await waitFor(() => expect(result.current?.isComing).toBe(false))
  expect(result.current.values.letterSalutation).toBe('Sehr geehrte Frau Dr. Abt,')
  await stop()
})
