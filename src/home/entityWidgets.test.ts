import { Settings } from 'luxon'
import { afterAll, beforeAll, expect, it } from 'vitest'
import type { HomeWidgetDefinition } from '../core/settings/catalogue.ts'
import { decodeListSettings } from '../tables/listSettings.ts'
import { linkOf, requestOf } from './entityWidgets.ts'

beforeAll(() => void (Settings.defaultZone = 'Europe/Berlin'))
afterAll(() => void (Settings.defaultZone = 'system'))

/** Simulates the server, which stores the definition as JSON. */
const stored = (definition: object) => JSON.parse(JSON.stringify(definition)) as HomeWidgetDefinition
const settingsIn = (link: string) => decodeListSettings(new URLSearchParams(link.split('?')[1]).get('settings') ?? '')

it('requests the same records as its list and links to the same list', () => {
  const [from, to] = [new Date('2026-03-01T00:00:00Z'), new Date('2026-03-31T22:00:00Z')]
  const colleague = [{ id: '3', displayName: 'Abt' }]
  const definition = stored({
    filters: [
      { id: 'user.id', field: 'userId', value: { value: colleague, filterType: 'picker' } },
      { id: 'date', value: { value: { startDate: from, endDate: to }, filterType: 'date' } },
    ],
  })
  const [user, date, ...others] = requestOf('task', definition).filter as Record<string, Record<string, unknown>>[]
  expect(user).toEqual({ userId: { $in: ['3'] } })
  expect([date!.date!.$gte, date!.date!.$lt].map((text) => new Date(String(text)))).toEqual([from, to])
  expect(others).toEqual([])
  expect(settingsIn(linkOf('task', definition))?.filter).toEqual([
    { id: 'user.id', value: colleague },
    { id: 'date', value: { startDate: from.toISOString(), endDate: to.toISOString() } },
  ])
})

it('shows the documents of its class, or those without one', () => {
  const classOf = (definition: object) =>
    requestOf('document', stored(definition)).filter?.find((item) => 'infoWindowName' in item)
  expect(classOf({ presetFields: '{"infoWindowName":"Vertrag"}' })).toEqual({ infoWindowName: { $eq: 'Vertrag' } })
  expect(classOf({})).toEqual({ infoWindowName: { $eq: '' } })
  expect(linkOf('document', stored({ presetFields: '{"infoWindowName":"Vertrag"}' }))).toMatch(/document\(Vertrag\)$/)
})

it('filters incoming invoices as their list does', () => {
  const paid = { id: 'paymentStatus', value: { value: [{ id: 'PAYED' }], filterType: 'paymentStatus' } }
  const definition = stored({ filters: [paid] })
  expect(requestOf('inboundInvoice', definition).filter).toEqual([{ paymentStatus: { $in: ['PAYED'] } }])
  expect(linkOf('inboundInvoice', definition)).toMatch(/entity\/inboundInvoice\?/)
})

it.each([
  { filters: [{ id: 'nonsense', value: { value: 'x', filterType: 'search' } }] },
  { filters: [{ id: 'text', value: { value: 'x', filterType: 'of another year' } }] },
  { filters: [{ id: 'date', value: { value: 'yesterday', filterType: 'date' } }] },
  { presetFields: 'nonsense' },
])('sends no request without the condition of %j, nor does its list', (definition) => {
  expect(() => requestOf('note', stored(definition))).toThrow()
  expect(settingsIn(linkOf('note', stored(definition)))?.filter).toHaveLength(1)
})
