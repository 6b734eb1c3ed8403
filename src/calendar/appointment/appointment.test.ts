import { Settings } from 'luxon'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { appointmentRecord, usualReminder } from '../../records/appointment.ts'
import {
  type AppointmentAttendee,
  attendeeChanges,
  attendeeFromContactUnion,
  attendeeKey,
  attendeeLabel,
  dedupeAttendees,
  sortAppointmentAttendees,
} from './attendees.ts'
import { appointmentInput } from './input.ts'
import { following } from './period.ts'
import { quickCreateAppointmentDefaults } from './quickCreate.ts'

beforeAll(() => void (Settings.defaultZone = 'Europe/Berlin'))
afterAll(() => void (Settings.defaultZone = 'system'))

const at = (text?: string) => text?.slice(0, 16)

test.each([
  ['to another day', '2026-05-07T09:00', '2026-05-05T11:00', '2026-05-07T11:00'],
  ['past its own time', '2026-05-05T14:00', '2026-05-05T11:00', '2026-05-05T14:00'],
  ['into the hour that the clock change skips', '2026-03-29T01:30', '2026-03-28T02:30', '2026-03-29T03:30'],
  ['only if it would be earlier', '2026-05-05T10:00', '2026-05-05T11:00', undefined],
])('moving the start moves the end %s', (_, startDate, endDate, expected) => {
  expect(at(following('startDate', { startDate, endDate }).endDate)).toBe(expected)
})

test.each([
  ['2026-05-04T11:00', '2026-05-04T10:00'],
  ['2026-05-04T09:00', '2026-05-04T09:00'],
])('with the end at %s an appointment starts at %s', (endDate, expected) => {
  expect(at(following('endDate', { startDate: '2026-05-05T10:00', endDate }).startDate)).toBe(expected)
})

test.each([
  ['2026-03-20T10:00', false, '2026-03-20T09:45'],
  ['2026-03-20T10:00', true, '2026-03-19T13:00'],
  ['2026-03-30T10:00', true, '2026-03-29T13:00'],
  ['2026-10-26T00:00', true, '2026-10-25T13:00'],
])('for an appointment on %s (whole day: %s) the reminder is at %s', (startDate, isWholeDay, expected) => {
  expect(at(usualReminder({ startDate, isWholeDay }))).toBe(expected)
})

const anna = { id: 5, firstName: 'Anna', name: 'Meier', businessPartnerType: 'KUNDE', businessPartnerId: 18 }
const company = { id: 18, name: 'Schmidt Maschinenbau GmbH' }
const found = {
  colleague: { contactKind: 'BENUTZER', data: { id: 5, firstName: 'Jo', lastName: 'Adam', userKind: 'BENUTZER' } },
  room: { contactKind: 'RESSOURCE', data: { id: 901, displayName: 'Halle', userKind: 'RESSOURCE' } },
  contact: {
    contactKind: 'KUNDENANSPRECHPARTNER',
    data: { ...anna, businessPartner: { data: company } },
  },
  customer: { contactKind: 'KUNDE', data: company },
  supplier: { contactKind: 'LIEFERANT', data: { ...company, name: 'Adler' } },
}
const attendees = Object.values(found).map((one) => attendeeFromContactUnion(one)!)

test('identifies, names and sorts attendees', () => {
  expect(new Set(attendees.map(attendeeKey)).size).toBe(5)
  expect(sortAppointmentAttendees([...attendees].reverse()).map(attendeeLabel)).toEqual([
    'Adam Jo',
    'Halle',
    'Adler',
    'Schmidt Maschinenbau GmbH',
    'Schmidt Maschinenbau... | Meier Anna',
  ])
  const stored: AppointmentAttendee[] = [
    { id: 70, userId: 5, user: found.colleague.data },
    { id: 71, contactId: 5, businessPartnerType: 'KUNDE', businessPartnerId: 18, contact: anna },
  ]
  expect(stored.map(attendeeKey)).toEqual([attendeeKey(attendees[0]!), attendeeKey(attendees[2]!)])
  expect(dedupeAttendees([...stored, ...attendees])).toHaveLength(5)
  // A deleted user has no name but stays an attendee.
  expect(attendeeLabel({ id: 72, userId: 99, user: null })).toBe('Unbekannt')
})

test('a save sends the new attendees and the removed entries, or nothing if there are no changes', () => {
  const stored = [
    { id: 70, userId: 5 },
    { id: 71, userId: 6 },
  ]
  expect(attendeeChanges([stored[1]!, { userId: 7 }], stored)).toEqual({ add: [{ userId: 7 }], remove: [70] })
  expect(attendeeChanges(stored, stored)).toBeUndefined()
})

test('an appointment needs at least one user or resource of the company', () => {
  const check = (appointmentAttendeeList: unknown[], opened = {}) =>
    appointmentRecord.checks!.appointmentAttendeeList!.isWrong({ appointmentAttendeeList }, opened)
  expect(check([attendees[1]])).toBe(false)
  expect(check([attendees[2], attendees[3]])).toBe(true)
  expect(check([], { id: 7, appointmentAttendeeList: [attendees[1]] })).toBeTruthy()
  expect(check([], { id: 7, appointmentAttendeeList: [] }), 'the stored appointment had no attendee either').toBe(false)
})

test.each([
  ['belongs to its creator if they attend it', true, {}, { userId: 5 }],
  ['for others has no owner', true, { userId: 6 }, { userId: 0 }],
  [
    'ends at the end of its last day',
    false,
    { isWholeDay: true, endDate: '2026-03-29T08:00' },
    { endDate: '2026-03-29T23:59' },
  ],
])('an appointment %s', (_, isCreateMode, given, expected) => {
  const values = { userId: 5, startDate: '2026-03-29T00:00', ...given, appointmentAttendeeList: [{ userId: 5 }] }
  const sent = appointmentInput(given, { mask: { isCreateMode } as never, values, stored: {} })
  expect({ ...sent, endDate: at(sent.endDate) }).toMatchObject(expected)
})

test('changing only the title does not send the dates', () => {
  const values = { isWholeDay: true, startDate: '2026-03-29T00:00', endDate: '2026-03-29T23:59' }
  const sent = appointmentInput({ title: 'B' }, { mask: {} as never, values, stored: {} })
  expect(sent).toEqual({ title: 'B' })
})

test('an appointment drawn into the calendar has a reminder half an hour before', () => {
  const template = { startDate: '2026-05-05T14:00', appointmentAttendeeList: attendees, remind: false }
  const { remindDate, ...defaults } = quickCreateAppointmentDefaults(template, true)
  expect(at(remindDate)).toBe('2026-05-05T13:30')
  expect(defaults).toMatchObject({ remind: true, exchangeMeeting: true, title: '' })
})
