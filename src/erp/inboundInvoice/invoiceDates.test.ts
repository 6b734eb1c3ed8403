/*
 * Checks how the discount days, the discount date, the due date and the dates of the invoice
 * affect one another. Each test sends one changed field through `change`, which runs the effect of
 * that field and then the effects of the values it set, until nothing differs. The last test also
 * moves luxon's default zone, to show that the count of days does not depend on it.
 */
import { DateTime, Settings } from 'luxon'
import { afterEach, expect, test } from 'vitest'
import type { FormValues } from '../../masks/record/values.ts'
import { dateEffects, type ReferenceField } from './invoiceDates.ts'

// The zone is a global setting of luxon, so without this reset it would carry over to later tests.
afterEach(() => void (Settings.defaultZone = 'system'))

/** Changes a field as the form does: values set by an effect trigger their own effects. */
function change(values: FormValues, field: string, value: unknown, reference: ReferenceField = 'date'): FormValues {
  const next = { ...values, [field]: value }
  const effect = dateEffects(() => reference)[field]
  const context = { values: next, before: values, chosen: new Set([field]) }
  const dependent = effect?.(value, values[field], context) ?? {}
  // Skipping equal values ends the recursion: 14 days set the date to 25 December, whose own
  // effect gives 14 days again, and the chain stops.
  return Object.entries(dependent).reduce(
    (all, [name, set]) => (all[name] === set ? all : change(all, name, set, reference)),
    next,
  )
}
const day = (value: string) => value?.slice(0, 10)
const invoice = {
  date: '2026-12-11T15:20:00.000',
  receivedDate: '2026-12-14T08:00:00.000',
  skontoDurationDays: 10,
  skontoDate: '2026-12-21T15:20:00.000',
}

test.each([
  ['the days set the date', 'skontoDurationDays', 14, { skontoDurationDays: 14, skontoDate: '2026-12-25' }],
  ['negative days become 0', 'skontoDurationDays', -3, { skontoDurationDays: 0, skontoDate: '2026-12-11' }],
  ['the date sets the days', 'skontoDate', '2026-12-21T00:00:00.000', { skontoDurationDays: 10 }],
  [
    'a date before the invoice becomes that of the invoice',
    'skontoDate',
    '2026-12-01T00:00:00.000',
    { skontoDurationDays: 0, skontoDate: '2026-12-11' },
  ],
  ['without a date there are no days', 'skontoDate', '', { skontoDurationDays: null }],
  [
    'the date of the invoice moves the discount date',
    'date',
    '2026-12-01T00:00:00.000',
    { skontoDurationDays: 10, skontoDate: '2026-12-11' },
  ],
  ['the day of receipt does not', 'receivedDate', '2026-12-20T00:00:00.000', { skontoDate: '2026-12-21' }],
  ['the due date is not before the date of receipt', 'dueDate', '2026-12-14T23:00:00.000', { dueDate: '2026-12-14' }],
])('%s', (_, field, value, expected) => {
  const changed = change(invoice, field, value)
  // Only the fields named in `expected` are compared. Strings are cut to the day, while numbers
  // and null stay as they are.
  const shown = Object.fromEntries(
    Object.keys(expected).map((name) => [name, typeof changed[name] === 'string' ? day(changed[name]) : changed[name]]),
  )
  expect(shown).toEqual(expected)
})

test('counts the discount from the day of receipt if the company chooses so', () => {
  const changed = change(invoice, 'receivedDate', '2026-12-20T00:00:00.000', 'receivedDate')
  expect(day(changed.skontoDate)).toBe('2026-12-30')
})

test.each(['Europe/London', 'America/New_York', 'Asia/Tokyo'])('counts the days of the office in %s', (zone) => {
  Settings.defaultZone = zone
  const midnight = (day: string) => DateTime.fromISO(day, { zone: 'Europe/Berlin' })
  // Midnight in Berlin on 20 October is still the 19th in UTC, and summer time ends on 25 October,
  // so one of the 14 days has 25 hours.
  const stored = { date: midnight('2026-10-20').toUTC().toISO() }
  expect(change(stored, 'skontoDate', midnight('2026-11-03').toISO()).skontoDurationDays).toBe(14)
  const { skontoDate } = change(stored, 'skontoDurationDays', 14)
  expect(DateTime.fromISO(skontoDate).toMillis()).toBe(midnight('2026-11-03').toMillis())
})
