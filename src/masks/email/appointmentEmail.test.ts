/*
 * Checks the two texts that `buildAppointmentEmailParams` returns: the recipients, and the
 * placeholder values with the formatted period. Both are JSON, so the tests parse them before
 * comparing.
 */
import { expect, test } from 'vitest'
import { buildAppointmentEmailParams } from './appointmentEmail.ts'

// The hour loses its leading zero, so 09:05 becomes 9:05. The end date appears only if it is
// another day, and a whole day shows no times, even where the end carries 23:59.
test.each([
  [{ startDate: '2026-03-20T09:05', endDate: '2026-03-20T10:30' }, '20.03.2026, 9:05 - 10:30 Uhr'],
  [{ startDate: '2026-03-20T09:05', endDate: '2026-03-21T10:30' }, '20.03.2026, 9:05 - 21.03.2026, 10:30 Uhr'],
  [{ startDate: '2026-03-20', endDate: '2026-03-20T23:59', isWholeDay: true }, '20.03.2026, Ganztägiger Termin'],
  [{ startDate: '2026-03-20', endDate: '2026-03-22', isWholeDay: true }, '20.03.2026 - 22.03.2026, Ganztägiger Termin'],
])('a mail about %j contains the date "%s"', (period, date) => {
  const { processedMailTemplateArgs } = buildAppointmentEmailParams(period)
  // The value is JSON inside JSON, so it needs a second parse.
  const [{ key, value }] = JSON.parse(processedMailTemplateArgs).textFieldCustom
  expect([key, JSON.parse(value).date]).toEqual(['appointment', date])
})

test('a mail goes to all attendees with an address, and lists them by kind', () => {
  // A user and a contact share the id 5, which only the prefix of the recipient's id tells apart.
  // The hall has no address.
  const list = [
    { user: { id: 5, displayName: 'Jo Adam', eMail: 'jo@x.de' } },
    { user: { id: 6, displayName: 'Ida Blum', eMail: 'ida@x.de' } },
    {
      contact: { id: 5, displayName: 'Anna Meier', eMail: 'anna@y.de', businessPartnerType: 'KUNDE' },
      businessPartnerType: 'KUNDE',
    },
    { ressource: { id: 901, displayName: 'Halle' } },
  ]
  // `toMatchObject` ignores extra properties such as `contact`, but compares the length of arrays,
  // so this also proves that the hall adds no recipient.
  const params = buildAppointmentEmailParams({ appointmentAttendeeList: list })
  expect(JSON.parse(params.receivers)).toMatchObject([
    { id: 'Benutzer_5', mailAddress: 'jo@x.de' },
    { id: 'Benutzer_6', mailAddress: 'ida@x.de' },
    { id: 'KundeAp_5', mailAddress: 'anna@y.de' },
  ])
  expect(JSON.parse(JSON.parse(params.processedMailTemplateArgs).textFieldCustom[0].value)).toMatchObject({
    participants: 'Jo Adam, Ida Blum',
    extern: 'Anna Meier',
    resources: 'Halle',
  })
})
