/*
 * Checks how records become templates, how templates become presets, and how the history is kept
 * and read back. Most tests build a template from a small record with `templateOf` and compare its
 * texts or presets. The last one also passes templates through JSON and the schema of the
 * settings, as stored ones would be.
 */
import * as v from 'valibot'
import { expect, test, vi } from 'vitest'
import { timeTrackingTemplatesSchema } from '../../core/settings/catalogue.ts'
import { presetsOfTemplate, sources, templateOf, withTemplate } from './categories.ts'

const project = { id: 1, number: 'P1', name: 'Halle', __typename: 'Projekt' }
const partner = (businessPartnerType: string) => ({
  businessPartnerType,
  data: { id: 5, name: 'Berger', website: null, __typename: 'Kunde' },
})

test('shows the company in the template, but only books on customers', () => {
  const of = (type: string) => templateOf('task', { title: 'Prüfen', project, businessPartner: partner(type) })
  // A task has no second line of its own, so the company moves up to the first subtitle.
  expect([of('KUNDE').subtitle1, of('LIEFERANT').subtitle1]).toEqual(['Berger', 'Berger'])
  expect(presetsOfTemplate(of('KUNDE')).customer).toMatchObject({ id: 5 })
  expect(presetsOfTemplate(of('LIEFERANT')).customer).toBeNull()
})

test('the latest appointment that has begun comes first, and those of later today last', () => {
  // The clock has to be set before the request is built, because the filter reads the current
  // time.
  vi.setSystemTime('2026-12-23T12:00:00')
  const { request, order } = sources.appointment
  expect(JSON.stringify(request(1).filter)).toContain('2026-12-23T23:59')
  const hours = ['2026-12-23T17:00', '2026-12-23T14:00', '2026-12-23T09:00', '2026-12-22T10:00']
  const ordered = order!(hours.map((startDate) => ({ startDate })))
  // At noon 09:00 and the day before have begun and keep their descending order. The two later
  // ones are reversed, so that 14:00 comes before 17:00.
  expect(ordered.map(({ startDate }) => startDate)).toEqual([hours[2], hours[3], hours[1], hours[0]])
  vi.useRealTimers()
})

test('an appointment says when it is: without hours if it is a whole day, and its day only once', () => {
  const of = (appointment: object) => templateOf('appointment', { title: 'Messe', ...appointment }).subtitle1
  expect(of({ startDate: '2026-12-24T07:05', endDate: '2026-12-24T10:05' })).toBe('24.12.26 07:05 - 10:05')
  // Both are midnights in a time zone one hour ahead of UTC, so the period is exactly 24 December
  // there.
  const [fromAbsolute, toAbsolute] = ['2026-12-23T23:00:00.000Z', '2026-12-24T23:00:00.000Z']
  expect(of({ isWholeDay: true, fromAbsolute, toAbsolute })).toBe('24.12.26')
})

test('keeps the history unique, newest first and limited', () => {
  const task = (title: string) => templateOf('task', { title, project, businessPartner: partner('KUNDE') })
  // The second A moves to the front instead of appearing twice, which gives A, C, B. D then pushes
  // out B, as only three are kept.
  const chosen = ['A', 'B', 'C', 'A', 'D'].reduce(
    (all, title) => withTemplate(all, task(title), 3),
    [] as ReturnType<typeof task>[],
  )
  expect(chosen.map(({ title }) => title)).toEqual(['D', 'A', 'C'])
})

test('reads stored templates unchanged, and skips invalid ones', () => {
  const ticket = templateOf('ticket', { id: 'a-b', number: 1496, title: 'Motor', businessPartner: partner('KUNDE') })
  const order = templateOf('contract', {
    id: 3,
    contractNumber: '2026-0318',
    note: null,
    project,
    __typename: 'Auftrag',
  })
  // The entry with a number as its title does not fit the schema and is skipped, while its
  // neighbours survive.
  const stored = JSON.parse(JSON.stringify([ticket, { title: 7 }, order]))
  const read = v.parse(timeTrackingTemplatesSchema, stored)
  // The order has no note, so its title is empty text and not null.
  expect(read.map(({ title }) => title)).toEqual(['Motor', ''])
  // The record was stored with its company, but only these three fields of the ticket are read
  // back.
  expect(presetsOfTemplate(read[0]!).ticket).toEqual({ id: 'a-b', number: 1496, title: 'Motor' })
  expect(presetsOfTemplate(read[1]!).contract).toMatchObject({ id: 3, contractNumber: '2026-0318' })
})
