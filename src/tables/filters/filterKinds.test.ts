import { DateTime, Settings } from 'luxon'
import { afterAll, afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import type { FilterCondition } from '../../data/request.ts'
import { setLanguage } from '../../i18n/texts.ts'
import { decodeListSettings, encodeListSettings, toListSettings } from '../listSettings.ts'
import { detectDateSpan } from './dateRange.ts'
import { filterConditions, filterKinds, getFilterChipLabel, isFilterValueEmpty, restoreFilter } from './filterKinds.ts'
import { FilterType, type TableFilterValue } from './filterTypes.ts'

// In the office. Elsewhere the conditions also consider how days are stored.
Settings.defaultZone = 'Europe/Berlin'
afterAll(() => void (Settings.defaultZone = 'system'))

const noon = new Date(2025, 2, 12, 12) // a Wednesday
beforeEach(() => void vi.useFakeTimers({ now: noon }))
afterEach(() => void vi.useRealTimers())

const yes = { id: true, name: 'Ja' }
const no = { id: false, name: 'Nein' }
const iso = (...[year, month, day, hour = 0, minute = 0, second = 0, ms = 0]: [number, number, number, ...number[]]) =>
  DateTime.local(year, month, day, hour, minute, second, ms).toISO()
const day = (year: number, month: number, date: number) => DateTime.local(year, month, date).toJSDate()

test('the chip of a stored filter has the language of the program', async () => {
  const labelOf = (filterType: FilterType, choice: object) =>
    getFilterChipLabel({ title: 'Title', filterType, filterValue: { filterType, value: [choice] } } as never)
  await setLanguage('en')
  expect(labelOf(FilterType.Boolean, no)).toBe('Title: No')
  expect(labelOf(FilterType.PaymentStatus, { id: 'OPEN', name: 'Offen' })).toBe('Title: Open')
  expect(labelOf(FilterType.EmailKind, { id: 'EINGEHEND', name: 'Eingehend' })).toMatch(/^Title: incoming/i)
  await setLanguage('de')
})

/** kind, value → conditions for the server, label of the chip */
const cases: [keyof typeof FilterType, unknown, object[], string | null][] = [
  ['ClosedStatus', true, [{ x: { $eq: 0 } }], 'Geschlossene ausblenden'],
  ['ClosedStatus', false, [], null],
  ['Search', '  Meier ', [{ x: { $eq: '%Meier%' } }], 'Titel:   Meier '],
  ['Search', ' ', [], null],
  ['Number', { from: 0 }, [{ x: { $gte: 0 } }], 'Titel: ab 0'],
  ['Number', { from: null, to: 10 }, [{ x: { $lte: 10 } }], 'Titel: bis 10'],
  ['Number', { from: 5, to: 1000.5 }, [{ x: { $gte: 5, $lte: 1000.5 } }], 'Titel: 5 - 1.000,5'],
  ['Number', { from: null, to: null }, [], null],
  ['RequiredTime', { from: 2, to: null }, [{ x: { $gte: 2 } }], 'Titel: ab 16'],
  ['Boolean', [yes], [{ x: { $eq: 'true' } }], 'Titel: Ja'],
  ['Boolean', [no], [{ x: { $eq: 'false' } }], 'Titel: Nein'],
  ['Boolean', [yes, no], [], 'Titel: 2 gewählt'],
  ['BooleanNumber', [yes], [{ x: { $eq: '-1' } }], 'Titel: Ja'],
  ['BooleanNumber', [no], [{ x: { $eq: '0' } }], 'Titel: Nein'],
  ['Picker', [{ id: 3, name: 'Industrie' }], [{ x: { $in: [3] } }], 'Titel: Industrie'],
  ['Picker', [{ id: 3, displayName: 'A' }, { id: 4 }], [{ x: { $in: [3, 4] } }], 'Titel: 2 gewählt'],
  ['Picker', [], [{ x: { $in: [] } }], null],
  ['PaymentStatus', [{ id: 'OPEN', name: 'Offen' }], [{ x: { $in: ['OPEN'] } }], 'Titel: Offen'],
  [
    'EmailKind',
    [{ id: 'EINGEHEND', name: 'Eingehend' }, { id: 'EINGEHEND_HTML' }],
    [{ x: { $in: ['EINGEHEND', 'EINGEHEND_HTML'] } }],
    'Titel: eingehend',
  ],
  ['Check', 'true', [{ x: { $eq: 'true' } }], 'Titel: Nur geprüfte Artikel'],
  ['TravelReceiptStatus', 'parked', [{ 'travelExpenses.closedByuserid': { $eq: 0 } }], 'Titel: Vorerfasst'],
  [
    'TravelReceiptStatus',
    'booked',
    [{ 'travelExpenses.insertionREDate': { $ne: null } }, { 'travelExpenses.closedByuserid': { $ne: 0 } }],
    'Titel: Gebucht',
  ],
  [
    'Date',
    { startDate: 'todayAndPast' },
    [{ x: { $lt: iso(2025, 3, 12, 23, 59, 59, 999) } }],
    'Titel: Heute und vergangene',
  ],
  [
    'Date',
    { startDate: 'currentWeek' },
    [{ x: { $gte: iso(2025, 3, 10), $lt: iso(2025, 3, 16, 23, 59, 59, 999) } }],
    'Titel: Aktuelle Woche',
  ],
  ['Date', { startDate: day(2025, 3, 1) }, [{ x: { $gte: iso(2025, 3, 1) } }], 'Titel: ab 1.3.2025'],
  ['Date', { startDate: null, endDate: null }, [], null],
  ['Conditions', { name: 'Offen', conditions: [{ status: { $ne: 'x' } }] }, [{ status: { $ne: 'x' } }], 'Titel: Offen'],
]

test.each(cases)('%s %j', (name, value, conditions, label) => {
  const filterType = FilterType[name]
  const column = {
    id: 'x',
    title: 'Titel',
    filterType,
    filterValue: { value, filterType },
    filterParams: { closedTextKey: 'CUSTOMER.CLOSED_STATUS.HIDE_CLOSED' },
    cellType: 'Currency',
    cellParams: { convertTo: 'hours' },
  }
  expect(filterConditions('x', column.filterValue, 'customer')).toEqual(conditions)
  expect(isFilterValueEmpty(column)).toBe(label === null)
  if (label) expect(getFilterChipLabel(column)).toBe(label)
})

test('the number of a record has no thousands separator', () => {
  const filterValue = { value: { from: 50_288, to: 50_288 }, filterType: FilterType.Number }
  const column = { id: 'number', title: 'Nummer', filterType: FilterType.Number, filterValue }
  expect(getFilterChipLabel({ ...column, cellType: 'Text' })).toBe('Nummer: 50288 - 50288')
})

test('every kind has its conditions and its label', () => {
  expect(Object.keys(filterKinds).sort()).toEqual(Object.values(FilterType).sort())
  const chronological = { value: [{ id: 1 }], filterType: FilterType.ChronoContactPicker }
  expect(() => filterConditions('x', chronological)).toThrow('not implemented as a generic filter')
})

test('closed projects are found by their status', () => {
  expect(filterConditions('x', { value: true, filterType: 'closedStatus' }, 'project')).toEqual([
    { $or: [{ projectStatusId: { $eq: null } }, { 'projectStatus.closedStatus': { $eq: 0 } }] },
  ])
})

test('a company is found by its number and kind if the records store the kind', () => {
  const value = [{ id: 3, __typename: 'Lieferant' }]
  const filter = { value, filterType: 'picker' } as const
  expect(filterConditions('businessPartnerId', filter, 'task')).toEqual([
    { $or: [{ $and: [{ businessPartnerId: { $eq: 3 } }, { businessPartnerType: { $eq: 'LIEFERANT' } }] }] },
  ])
  const ofTravel = 'travelExpenses.businessPartner.data.id'
  expect(filterConditions(ofTravel, filter, 'travelReceipts'), 'the record it names').toEqual([
    {
      $or: [{ $and: [{ [ofTravel]: { $eq: 3 } }, { 'travelExpenses.businessPartnerType': { $eq: 'LIEFERANT' } }] }],
    },
  ])
  expect(filterConditions('businessPartnerId', filter, 'timeTracking')).toEqual([{ businessPartnerId: { $in: [3] } }])
  const contact = { value: [{ id: 3, businessPartnerType: 'KUNDE' }, { id: null }], filterType: 'picker' } as const
  expect(filterConditions('contactId', contact, 'task')).toEqual([
    {
      $or: [
        { $and: [{ contactId: { $eq: 3 } }, { businessPartnerType: { $eq: 'KUNDE' } }] },
        { $or: [{ contactId: { $eq: null } }] },
      ],
    },
  ])
  expect(filterConditions('additionalAddress2.businessPartner.data.id', filter, 'contract')).toEqual([
    {
      $or: [
        {
          $and: [
            { 'additionalAddress2.businessPartner.data.id': { $eq: 3 } },
            { additionalAddress2CompanyType: { $eq: 'LIEFERANT' } },
          ],
        },
      ],
    },
  ])
})

test('records without a value can be chosen along with values', () => {
  expect(filterConditions('projectId', { value: [{ id: null }, { id: 4 }], filterType: 'picker' }, 'task')).toEqual([
    { $or: [{ projectId: { $eq: null } }, { projectId: { $in: [4] } }] },
  ])
})

test.each([
  [day(2025, 3, 1), day(2025, 3, 31), '01 - 31.3.2025', 'month'],
  [day(2025, 3, 1), day(2025, 4, 2), '01.3. - 02.4.2025', null],
  [day(2024, 12, 30), day(2025, 1, 2), '30.12.2024 - 02.1.2025', null],
  [day(2025, 3, 10), day(2025, 3, 16), '10 - 16.3.2025', 'week'],
  [day(2025, 3, 12), day(2025, 3, 12), '12.3.2025', 'day'],
  [day(2025, 1, 1), day(2025, 12, 31), '01.1. - 31.12.2025', 'year'],
])('dates from %s to %s', (startDate, endDate, label, unit) => {
  const column = { id: 'x', title: 'Titel', filterType: FilterType.Date }
  expect(getFilterChipLabel({ ...column, filterValue: { value: { startDate, endDate }, filterType: 'date' } })).toBe(
    `Titel: ${label}`,
  )
  expect(detectDateSpan(startDate, endDate)).toEqual({ startDate: unit, endDate: unit })
})

describe('filters in an address', () => {
  const travel = (filters: [string, TableFilterValue][]) =>
    decodeListSettings(
      encodeListSettings(toListSettings({ filters: filters.map(([id, value]) => ({ id, value })), sortBy: [] })),
    )!.filter!

  test.each<[FilterType, unknown, unknown?]>([
    ['closedStatus', false],
    ['search', ' Meier '],
    ['number', { from: 0, to: null }],
    ['date', { startDate: 'currentMonth', endDate: null }],
    ['date', { startDate: day(2025, 3, 1), endDate: null }],
    ['picker', [{ id: 5, name: 'A', street: 'B' }], [{ id: 5, name: 'A' }]],
    ['TravelReceiptStatus', 'closed'],
    ['SalesOpportunitiesGroupPicker', [{ id: 4, name: 'Neubau' }]],
    ['ObjectType', [{ id: 'AUFGABE', name: 'Aufgabe' }]],
    ['Check', 'true'],
  ])('%s %j is restored unchanged', (filterType, value, restored = value) => {
    const [stored] = travel([['x', { value, filterType, readOnly: true }]])
    expect(restoreFilter(stored!, filterType)).toEqual({ value: restored, filterType, readOnly: true })
    const saved = JSON.parse(JSON.stringify({ value }))
    expect(restoreFilter(saved, filterType), 'as in a saved filter').toEqual({ value, filterType })
  })

  test('a period in a link refers to the day on which the link is opened', () => {
    const { startDate, endDate } = restoreFilter({ value: { startDate: 'month', endDate: 'month' } }, 'date')!.value
    expect([startDate, endDate]).toEqual([day(2025, 3, 1), DateTime.local(2025, 3, 31).endOf('day').toJSDate()])
  })

  test.each<[FilterType, unknown]>([
    ['search', { from: 1 }],
    ['number', 'abc'],
    ['number', { from: 'abc', to: 5 }],
    ['date', 'yesterday'],
    ['date', { startDate: 'nonsense', endDate: '2025-03-01' }],
    ['picker', 'abc'],
    ['picker', [null]],
    ['TravelReceiptStatus', 'lost'],
  ])('%s refuses %j', (kind, value) => {
    const filterValue = restoreFilter({ value }, kind)!
    expect(() => filterConditions('x', filterValue)).toThrow()
    expect(isFilterValueEmpty({ id: 'x', title: 'Titel', filterType: kind, filterValue }), 'removable').toBe(false)
  })

  test.each<[FilterType, unknown]>([
    ['search', '  '],
    ['number', { from: null, to: null }],
    ['date', { startDate: null, endDate: null, span: { startDate: null, endDate: null } }],
    ['picker', []],
    ['ObjectType', { value: [], filterType: 'ObjectType' }],
    ['Check', null],
  ])('%s %j restricts nothing', (kind, value) => expect(restoreFilter({ value }, kind)).toBeUndefined())

  test.each(['', 'abc', '%%%', encodeListSettings(5 as never), encodeListSettings([] as never)])(
    'a damaged text %j contains no settings',
    (text) => expect(decodeListSettings(text)).toBeNull(),
  )

  test('invalid entries are skipped', () => {
    const foreign = {
      filter: [null, 5, { value: 1 }, { id: 'name', value: 'x' }],
      sort: [{ id: 'name' }, 'city'],
      other: 1,
    }
    expect(decodeListSettings(encodeListSettings(foreign as never))).toEqual({
      filter: [{ id: 'name', value: 'x' }],
      sort: [{ id: 'name', desc: false }],
    })
  })
})

test('filters by day count a stored day as the one that the list shows, wherever the user is', () => {
  const matches = (stored: string, condition: FilterCondition) =>
    Object.entries(condition).every(([operator, operand]) => {
      const [is, ...others] = [operand].flat().map((text) => Date.parse(stored) - Date.parse(text))
      if (operator === '$gte') return is! >= 0
      if (operator === '$lt') return is! < 0
      return [is, ...others].includes(0) === (operator === '$in')
    })
  for (const zone of ['America/New_York', 'Europe/Berlin', 'Asia/Tokyo']) {
    Settings.defaultZone = zone
    const [{ x, $or = [{ x }] }] = filterConditions('x', {
      filterType: FilterType.Date,
      value: { startDate: '2025-03-12', endDate: DateTime.fromISO('2025-03-12').endOf('day').toISO() },
    }) as [{ x?: FilterCondition; $or?: { x?: FilterCondition }[] }]
    const found = (stored: string) => $or.some((item) => matches(stored, item.x!))
    const days = ['11', '12', '13'].map((day) => found(`2025-03-${day}T00:00:00+01:00`))
    expect(days, zone).toEqual([false, true, false])
    expect(found(DateTime.fromISO('2025-03-12T20:15').toISO()!), zone).toBe(true)
  }
  Settings.defaultZone = 'Europe/Berlin'
})
