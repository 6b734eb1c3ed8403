// @vitest-environment node
import { print } from 'graphql'
import { expect, test } from 'vitest'
import { Sandbox } from '../../../sandbox/sandbox.ts'
import { md5 } from '../../../sandbox/sessions.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { type AnyRecord, buildListQuery } from '../../data/request.ts'
import { type DocumentKind, documentKinds } from '../../model/documentKinds.ts'
import { storedShape } from '../document/documentOperations.ts'
import { simpleReport } from './simpleReport.ts'

/** The printed texts, with one line for each table row. */
const paper = (kind: DocumentKind, document: AnyRecord, positions: AnyRecord[] = []) =>
  linesOf(
    simpleReport({
      kind,
      document: { number: 4711, currency: { name: 'EUR' }, language: { id: 0 }, ...document, positionList: positions },
      conf: SettingsCatalogue.simpleReportConf().defaultValue,
      sender: 'Musterwerk',
    }).content,
  )

// biome-ignore lint/suspicious/noExplicitAny: the generator's blocks have many shapes
function linesOf(block: any): string[] {
  if (Array.isArray(block)) return block.flatMap(linesOf)
  if (typeof block !== 'object') return [String(block)]
  if (block.table) return block.table.body.map((row: unknown[]) => row.map((cell) => linesOf(cell).join(' ')).join('|'))
  return linesOf(block.stack ?? block.columns ?? block.text ?? [])
}

const sandbox = new Sandbox({ today: '2026-03-18' })
const { body } = sandbox.sessions.login({ username: 'demo@musterwerk.example', passwordHash: md5('demo') })
const headers = { authorization: `bearer ${(body as { token: string }).token}`, 'x-tarnwell-mandant': '1' }

const sold = (totalPriceNet: number, vat?: number | null, more = {}) => ({
  positionKind: 'STANDARD',
  totalPriceNet,
  vat,
  ...more,
})

test.each([
  {
    what: 'whole rates first; sums are not sold',
    value: 1300.1,
    positions: [
      sold(100, 7.5),
      sold(1000, 19),
      sold(200.1, 7),
      sold(1300.1, 19, { positionKind: 'ZWISCHENSUMME' }),
      sold(1300.1, 19, { positionKind: 'TITELSUMME' }),
    ],
    taxes: ['MwSt 7 % auf 200,10 €|14,01 €', 'MwSt 19 % auf 1.000,00 €|190,00 €', 'MwSt 7,5 % auf 100,00 €|7,50 €'],
    total: '1.511,61 €',
  },
  { what: 'exports', value: 1000, positions: [sold(700, 0), sold(300)], taxes: [], total: '1.000,00 €' },
  {
    what: 'half a cent',
    value: 1.5,
    positions: [sold(1.5, 19)],
    taxes: ['MwSt 19 % auf 1,50 €|0,29 €'],
    total: '1,79 €',
  },
  {
    what: 'credit notes',
    value: -1.5,
    positions: [sold(-1.5, 19)],
    taxes: ['MwSt 19 % auf -1,50 €|-0,29 €'],
    total: '-1,79 €',
  },
])('the total is the sum of its printed lines: $what', ({ value, positions, taxes, total }) => {
  const lines = paper('invoice', { value }, positions)
  const from = lines.findIndex((line) => line.startsWith('Gesamt netto'))
  expect(lines.slice(from + 1)).toEqual([...taxes, `Gesamtbetrag|${total}`])
})

test('prints the columns that each kind of row has, and begins a new table after a page break', () => {
  const row = (positionKind: string, more = {}) => ({
    positionKind,
    number: '1',
    longtext: positionKind,
    amount: 1.5,
    unit: 'm',
    singlePriceNet: 1234.5,
    totalPriceNet: 1851.75,
    ...more,
  })
  const positions = [
    row('TITEL'),
    row('STANDARD', { internalText: 'roh', singlePriceNet: 0.0375, discount: 2.5 }),
    row('STANDARD', { insteadOfTotalPrice: 'inklusive', discount: 5 }),
    row('TEXTZEILE'),
    row('SEITENUMBRUCH'),
    row('ZWISCHENSUMME'),
    row('TITELSUMME'),
  ]
  const table = (kind: DocumentKind) =>
    paper(kind, {}, positions)
      .filter((line) => /^(Pos\.|1)\|/.test(line))
      .map((line) => line.replace('\u00a0', ' '))
  const titles = 'Pos.|Artikelbezeichnung|Menge|Einzel/€|Rabatt/%|Gesamt/€'
  expect(table('offer')).toEqual([
    titles,
    '1|TITEL||||',
    '1|STANDARD roh|1,5 m|0,0375|2,5|1.851,75',
    '1|STANDARD|1,5 m|1.234,50||inklusive',
    '1|TEXTZEILE||||',
    titles,
    '1|ZWISCHENSUMME||||1.851,75',
    '1|TITELSUMME||||1.851,75',
  ])
  // Without prices there are no sums, and so nothing after the page break.
  expect(table('deliveryNote')).toEqual([
    'Pos.|Artikelbezeichnung|Menge',
    '1|TITEL|',
    '1|STANDARD roh|1,5 m',
    '1|STANDARD|1,5 m',
    '1|TEXTZEILE|',
  ])
})

test('a contract has its own number and date, and documents without a language are in English', () => {
  const user = { displayName: 'Lena Berger', phoneNumber: '0511', eMail: null }
  const contract = {
    contractNumber: 'A-7',
    contractDate: '2026-12-23T00:00:00Z',
    date: '2020-01-01',
    user,
    language: null,
  }
  expect(paper('contract', { ...contract, paymentDeadline: 30 })).toEqual([
    'Musterwerk',
    'Contract A-7',
    ...['Contact:', 'Lena Berger', 'Phone no.:', '0511', 'Email:', '', 'Date:', '23.12.2026'],
    'Pos.|Description|Qty.|Single/€|Total/€',
    ...['Payment terms', 'Payable within 30 days net without deductions.'],
  ])
})

test.each<[DocumentKind, AnyRecord, (string | RegExp)[]]>([
  [
    'invoice',
    { value: 1, skonto: 2, skontoDurationDays: 14 },
    [/^Rechnung /, '2 % Skonto innerhalb von 14 Tagen, sonst 30 Tage netto.'],
  ],
  [
    'invoice',
    { value: 1, skonto: 3, skontoDurationDays: 8, skonto2: 1.5, skontoDurationDays2: 14 },
    ['3 % Skonto innerhalb von 8 Tagen, 1,5 % innerhalb von 14 Tagen, sonst 30 Tage netto.'],
  ],
  [
    'invoice',
    { value: 1, skonto: 2, skontoDurationDays: 14, paymentDeadline: 0 },
    ['2 % Skonto innerhalb von 14 Tagen, sonst ohne Abzug.'],
  ],
  ['invoice', { value: 1, skonto: 2, skontoDurationDays: null }, ['Zahlbar innerhalb von 30 Tagen netto ohne Abzug.']],
  ['invoice', { value: 1, skonto: 0 }, ['Zahlbar innerhalb von 30 Tagen netto ohne Abzug.']],
  ['invoice', { value: 1, paymentDeadline: 0 }, ['Zahlbar sofort ohne Abzug.']],
  ['invoice', { value: -1, skonto: 2, skontoDurationDays: 14 }, [/^Rechnungskorrektur /]],
  ['order', { businessPartnerType: 'LIEFERANT' }, ['Lieferantennummer:']],
  ['order', { businessPartnerType: 'KUNDE' }, ['Kundennummer:']],
])('%s %o contains %s', (kind, document, expected) => {
  const businessPartnerContactCombined = { businessPartner: { data: { number: 7 } } }
  const lines = paper(kind, { paymentDeadline: 30, businessPartnerContactCombined, ...document })
  for (const text of expected)
    expect(lines).toContainEqual(typeof text === 'string' ? text : expect.stringMatching(text))
  expect(lines.includes('Zahlungsziel')).toBe(!(document.value < 0))
})

test.each<[DocumentKind, AnyRecord, string]>([
  ['invoice', {}, 'Rechnungsanschrift'],
  ['invoice', { additionalAddress2Text: '' }, 'Kunde'],
  ['invoice', { value: -1 }, 'Rechnungsanschrift'],
  ['deliveryNote', {}, 'Lieferanschrift'],
  ['deliveryNote', { additionalAddress1Text: null }, 'Kunde'],
  ['offer', {}, 'Kunde'],
  ['contract', {}, 'Kunde'],
  ['order', {}, 'Kunde'],
])('%s %o is addressed to: %s', (kind, document, receiver) => {
  const addresses = {
    businessPartnerText: 'Kunde',
    additionalAddress1Text: 'Lieferanschrift',
    additionalAddress2Text: 'Rechnungsanschrift',
  }
  expect(paper(kind, { ...addresses, ...document }).slice(0, 2)).toEqual(['Musterwerk', receiver])
})

test.each([
  ['2026-12-01T00:00:00Z', '2026-12-10T00:00:00Z', 'Leistungszeitraum: 01.12.2026 – 10.12.2026'],
  ['2026-12-01T00:00:00Z', '2026-12-01T00:00:00Z', 'Leistungsdatum: 01.12.2026'],
  [null, '2026-12-10T00:00:00Z', 'Leistungsdatum: 10.12.2026'],
  [null, null, undefined],
])('an invoice for a service from %s to %s', (serviceStartDate, serviceEndDate, line) => {
  const lines = paper('invoice', { serviceStartDate, serviceEndDate })
  expect(lines.find((text) => text.startsWith('Leistung'))).toBe(line)
})

/** Reads the printed number at the beginning of a text. */
const numberIn = (text = '') => Number(/^[-\d.,]*/.exec(text)![0].replaceAll('.', '').replace(',', '.'))
const cents = (amount: number) => Math.sign(amount) * Math.round(Number((Math.abs(amount) * 100).toPrecision(12)))

test.each(documentKinds)('the receiver of any %s can check its lines, discounts and totals', async (kind) => {
  const data = { ...storedShape(kind), grossValue: null }
  const { query, variables, queryName } = buildListQuery({ untyped: true, entity: kind, data }, 500)
  const request = { method: 'POST', headers, body: JSON.stringify({ query: print(query), variables }) }
  const answer = await (await sandbox.fetch(new Request('http://x/graphql', request))).json()
  const documents: AnyRecord[] = answer.data[queryName].data
  expect(documents.length).toBeGreaterThan(70)

  for (const document of documents) {
    const lines = paper(
      kind,
      { ...document, language: { id: 0 } },
      document.positionList.filter(({ posId }: AnyRecord) => !posId),
    )
    const rows = lines.filter((line) => line.includes('|')).map((line) => line.split('|'))
    const titles = rows.find(([first]) => first === 'Pos.')!
    const at = (name: string) => titles.findIndex((title) => title.startsWith(name))
    const place = `${kind} ${document.id}`
    if (kind === 'invoice') expect(document.serviceEndDate <= document.date, place).toBe(true)
    let sum = 0
    for (const row of rows.filter((row) => row.length === titles.length && row !== titles)) {
      const [amount, price, discount, total] = ['Menge', 'Einzel', 'Rabatt', 'Gesamt'].map((name) => row[at(name)])
      if (!price || !/\d/.test(total!)) continue
      const expected = numberIn(amount) * numberIn(price) * (1 - numberIn(discount) / 100)
      expect(cents(numberIn(total)), `${place}: ${row}`).toBe(cents(expected))
      sum += cents(numberIn(total))
    }
    const totals = rows.filter((row) => row.length === 2).map(([, amount]) => cents(numberIn(amount)))
    if (!totals.length) continue
    expect(totals[0], place).toBe(sum)
    expect(totals.at(-1), place).toBe(totals.slice(0, -1).reduce((sum, amount) => sum + amount))
    expect(totals.at(-1), place).toBe(cents(document.grossValue))
  }
})
