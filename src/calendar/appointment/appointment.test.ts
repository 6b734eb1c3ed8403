import { DateTime, Settings } from 'luxon'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { effectsOfChange } from '../../masks/record/fieldEffects.ts'
import { effectsOf, linkPartner } from '../../masks/record/linkedRecords.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { appointmentRecord } from '../../records/appointment.ts'
import {
  type AppointmentAttendee,
  attendeeChanges,
  attendeeFromContactUnion,
  attendeeKey,
  attendeeLabel,
  dedupeAttendees,
  sortAppointmentAttendees,
} from '../../records/attendees.ts'
import { hasUsualTime, usualReminder } from '../../records/reminder.ts'
import { appointmentForm } from './appointmentForm.ts'
import { appointmentInput } from './input.ts'
import { changePeriod, following, type Period, type Side } from './period.ts'
import { quickCreateAppointmentDefaults, quickCreateForm } from './quickCreate.ts'

beforeAll(() => void (Settings.defaultZone = 'Europe/Berlin'))
afterAll(() => void (Settings.defaultZone = 'system'))

const at = (text?: string) => text?.slice(0, 16)

test.each([
  ['later', '2026-05-05T15:00', '2026-05-05T16:00'],
  ['and back', '2026-05-05T09:00', '2026-05-05T10:00'],
  ['to another day', '2026-05-07T12:00', '2026-05-07T13:00'],
  ['past midnight', '2026-05-05T23:30', '2026-05-06T00:30'],
  ['not while it is incomplete', '', undefined],
])('an appointment from 12:00 to 13:00 stays as long when it is moved %s', (_, startDate, expected) => {
  const before = DateTime.fromISO('2026-05-05T12:00')
  expect(at(following('startDate', { startDate, endDate: '2026-05-05T13:00' }, before).endDate)).toBe(expected)
})

test('an hour stays an hour when its start moves over the hour that a clock change skips', () => {
  const [morning, night] = ['2026-03-29T08:00+02:00', '2026-03-29T01:30+01:00'].map((text) => DateTime.fromISO(text))
  const early = following('startDate', { startDate: night!.toISO(), endDate: '2026-03-29T09:00' }, morning!)
  expect(at(early.endDate)).toBe('2026-03-29T03:30')
  expect(at(following('startDate', { startDate: morning!.toISO(), ...early }, night!).endDate)).toBe('2026-03-29T09:00')
  const day = { isWholeDay: true, startDate: '2026-03-29T00:00', endDate: '2026-03-28T23:59:59.999' }
  expect(at(following('startDate', day, DateTime.fromISO('2026-03-28')).endDate)).toBe('2026-03-29T23:59')
})

test('an appointment over a clock change keeps its local times when it is moved', () => {
  const values = { startDate: '2026-03-28T22:00', endDate: '2026-03-28T06:00' }
  const before = DateTime.fromISO('2026-03-27T22:00')
  expect(at(following('startDate', values, before).endDate)).toBe('2026-03-29T06:00')
})

test.each([
  ['2026-05-05T15:00', undefined],
  ['2026-05-04T11:00', '2026-05-04T10:00'],
  ['2026-05-04T09:00', '2026-05-04T09:00'],
])('with the end at %s an appointment starts at %s', (endDate, expected) => {
  const startDate = '2026-05-05T10:00'
  expect(at(following('endDate', { startDate, endDate }, DateTime.fromISO(startDate)).startDate)).toBe(expected)
})

test.each<[string, [Side, string][], start: string, end: string]>([
  [
    'time of the end',
    [
      ['endDate', '05T09:00'],
      ['endDate', '05T14:00'],
    ],
    '05T10:00',
    '05T14:00',
  ],
  [
    'day of the end, twice',
    [
      ['endDate', '03T12:00'],
      ['endDate', '04T12:00'],
      ['endDate', '06T12:00'],
    ],
    '05T10:00',
    '06T12:00',
  ],
  [
    'start after a typed end',
    [
      ['endDate', '05T09:00'],
      ['startDate', '05T19:00'],
      ['startDate', '05T08:00'],
    ],
    '05T08:00',
    '05T09:00',
  ],
  [
    'start on the day of a typed end, which then moves',
    [
      ['endDate', '03T12:00'],
      ['startDate', '03T08:00'],
      ['startDate', '04T08:00'],
    ],
    '04T08:00',
    '04T12:00',
  ],
  [
    'an evening until midnight',
    [
      ['startDate', '05T20:00'],
      ['endDate', '05T00:00'],
    ],
    '05T20:00',
    '06T00:00',
  ],
  [
    'an evening after a slip in its end',
    [
      ['startDate', '05T20:00'],
      ['endDate', '05T02:30'],
      ['endDate', '06T22:30'],
    ],
    '05T20:00',
    '05T22:30',
  ],
  [
    'an evening whose end has followed over midnight',
    [
      ['startDate', '05T22:30'],
      ['endDate', '06T23:30'],
    ],
    '05T22:30',
    '05T23:30',
  ],
  [
    'start before a typed end',
    [
      ['endDate', '05T17:00'],
      ['startDate', '05T13:00'],
      ['startDate', '05T08:00'],
    ],
    '05T08:00',
    '05T17:00',
  ],
  [
    'day of an appointment with a typed end',
    [
      ['endDate', '05T17:00'],
      ['startDate', '04T10:00'],
    ],
    '04T10:00',
    '04T17:00',
  ],
  [
    'time at which several days start',
    [
      ['endDate', '07T12:00'],
      ['endDate', '07T17:00'],
      ['startDate', '05T08:00'],
    ],
    '05T08:00',
    '07T17:00',
  ],
  [
    'start of a night with a typed end',
    [
      ['startDate', '05T22:00'],
      ['endDate', '06T06:00'],
      ['startDate', '05T21:00'],
      ['startDate', '04T21:00'],
    ],
    '04T21:00',
    '05T06:00',
  ],
  ['the end of the day as an end', [['endDate', '05T00:00']], '05T10:00', '06T00:00'],
  [
    'an end before the start, then an earlier day',
    [
      ['endDate', '05T09:00'],
      ['startDate', '03T09:00'],
      ['startDate', '03T08:00'],
    ],
    '03T08:00',
    '03T09:00',
  ],
  [
    'an end on the day before, first its date, then its time',
    [
      ['endDate', '04T12:00'],
      ['endDate', '04T16:00'],
    ],
    '04T10:00',
    '04T16:00',
  ],
  [
    'an end on the day before, then a start on an even earlier one',
    [
      ['endDate', '04T12:00'],
      ['startDate', '03T10:00'],
    ],
    '03T10:00',
    '03T12:00',
  ],
  [
    'an end on the next day, first its date, then its time',
    [
      ['endDate', '06T12:00'],
      ['endDate', '06T09:00'],
    ],
    '05T10:00',
    '06T09:00',
  ],
])('typed dates stay when the other one is corrected: %s', (_, steps, start, end) => {
  const dates = { startDate: '2026-05-05T10:00', endDate: '2026-05-05T12:00' }
  let period: Period = { shown: dates, typed: { startDate: dates.startDate } }
  for (const [side, day] of steps) period = changePeriod(side, { ...period.shown, [side]: `2026-05-${day}` }, period)
  const { startDate, endDate } = period.shown
  expect([at(startDate!), at(endDate!)]).toEqual([`2026-05-${start}`, `2026-05-${end}`])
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

test('another company replaces the contact that was invited with the previous one', () => {
  const contactOf = (id: number) => ({ id, name: `Kontakt ${id}` })
  const companyWith = (id: number) => linkPartner({ __typename: 'Kunde', id, mainContact: contactOf(id) })
  const choose = (values: FormValues, businessPartner: FormValues | null): FormValues => {
    const change = { values: { ...values, businessPartner }, before: values, byUser: true, stored: {} }
    const caused = effectsOfChange(effectsOf(appointmentForm), 'businessPartner', change)
    return { ...change.values, ...Object.fromEntries(caused) }
  }
  const ids = ({ appointmentAttendeeList }: FormValues) =>
    appointmentAttendeeList.map(({ userId, contactId }: AppointmentAttendee) => userId ?? contactId)
  const [user, found] = [attendees[0]!, attendees[2]!]
  const invited = { ...found, contact: { ...found.contact, layedOff: false } }
  const first = choose({ appointmentAttendeeList: [user, invited], businessPartner: null }, companyWith(18))
  expect(ids(first)).toEqual([5, 5, 18])
  const second = choose(first, companyWith(19))
  expect(ids(second)).toEqual([5, 5, 19])
  expect(ids(choose(second, null))).toEqual([5, 5])
  // The same in a stored appointment, but only if the contact attends.
  const stored = { ...first, id: 7 }
  expect(ids(choose(stored, companyWith(19)))).toEqual([5, 5, 19])
  expect(ids(choose({ ...stored, appointmentAttendeeList: [user] }, companyWith(19)))).toEqual([5])
  // The user has invited this contact.
  const own = { ...first, contact: anna, appointmentAttendeeList: [user, invited] }
  expect(ids(choose(own, companyWith(19)))).toEqual([5, 5, 19])
})

test('a save sends the new attendees and the removed entries, or nothing if there are no changes', () => {
  const stored = [
    { id: 70, userId: 5 },
    { id: 71, userId: 6 },
  ]
  expect(attendeeChanges([stored[1]!, { userId: 7 }], stored)).toEqual({ add: [{ userId: 7 }], remove: [70] })
  expect(attendeeChanges(stored, stored)).toBeUndefined()
})

test('the small form does not invite attendees again whose save was not answered', () => {
  const { fields, relations } = quickCreateForm(false)
  expect(fields).toHaveProperty('appointmentAttendeeList')
  const stored = {
    appointmentAttendeeList: [
      { id: 70, userId: 5 },
      { id: 71, userId: 6 },
    ],
  }
  const changes = (values: FormValues) => relations!({ mask: {} as never, values, stored }).appointmentAttendeeList
  expect(changes(stored)).toBeUndefined()
  expect(changes({ appointmentAttendeeList: [{ id: 70, userId: 5 }] })).toEqual({ add: [], remove: [71] })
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

test('an appointment that is no longer a whole day sends both dates, because midnight differs between time zones', () => {
  const dates = { startDate: '2026-03-29T10:00', endDate: '2026-03-29T11:00' }
  const input = { isWholeDay: false }
  expect(appointmentInput(input, { mask: {} as never, values: { ...input, ...dates }, stored: {} })).toEqual({
    ...input,
    ...dates,
  })
})

test('an appointment that its owner hands over leaves their calendar', () => {
  const stored = { userId: 5, appointmentAttendeeList: [{ userId: 5 }] }
  const sentFor = (...users: number[]) =>
    appointmentInput(
      {},
      {
        mask: {} as never,
        values: { ...stored, appointmentAttendeeList: users.map((userId) => ({ userId })) },
        stored,
      },
    )
  expect(sentFor(6)).toEqual({ userId: 0 })
  expect(sentFor(5, 6)).toEqual({})
})

test('changing only the title does not send the dates', () => {
  const values = { isWholeDay: true, startDate: '2026-03-29T00:00', endDate: '2026-03-29T23:59' }
  const sent = appointmentInput({ title: 'B' }, { mask: {} as never, values, stored: {} })
  expect(sent).toEqual({ title: 'B' })
})

test('a reminder keeps its proposed time on another day', () => {
  const appointment = { startDate: '2026-05-05T09:00', isWholeDay: false }
  expect(hasUsualTime({ ...appointment, remindDate: '2026-05-04T08:45' })).toBe(true)
  expect(hasUsualTime({ ...appointment, remindDate: '2026-05-04T16:00' })).toBe(false)
})

test('an appointment drawn into the calendar has a reminder half an hour before, a whole day one as in the form', () => {
  const template = { startDate: '2026-05-05T14:00', appointmentAttendeeList: attendees, remind: false }
  const { remindDate, ...defaults } = quickCreateAppointmentDefaults(template, true)
  expect(at(remindDate)).toBe('2026-05-05T13:30')
  expect(at(quickCreateAppointmentDefaults({ ...template, isWholeDay: true }, true).remindDate)).toBe(
    '2026-05-04T13:00',
  )
  expect(defaults).toMatchObject({ remind: true, exchangeMeeting: true, title: '' })
})
