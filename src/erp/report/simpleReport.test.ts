// @vitest-environment node
import { expect, test } from 'vitest'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import type { AnyRecord } from '../../data/request.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import { simpleReport } from './simpleReport.ts'

/** The printed texts, with one line for each table row. */
function paper(kind: DocumentKind, document: AnyRecord, positions: AnyRecord[] = []) {
  const { content } = simpleReport({
    kind,
    document: { number: 4711, currency: { name: 'EUR' }, language: { id: 0 }, ...document, positionList: positions },
    conf: SettingsCatalogue.simpleReportConf().defaultValue,
    sender: 'Musterwerk',
  })
  return linesOf(content)
}

// biome-ignore lint/suspicious/noExplicitAny: the generator's blocks have many shapes
function linesOf(block: any): string[] {
  if (Array.isArray(block)) return block.flatMap(linesOf)
  if (typeof block !== 'object') return [String(block)]
  if (block.table) return block.table.body.map((row: unknown[]) => row.map((cell) => linesOf(cell).join(' ')).join('|'))
  return linesOf(block.stack ?? block.columns ?? block.text ?? [])
}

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
    taxes: ['MwSt 7%|14,01 €', 'MwSt 19%|190,00 €', 'MwSt 7,5%|7,50 €'],
    total: '1.511,61 €',
  },
  { what: 'exports', value: 1000, positions: [sold(700, 0), sold(300)], taxes: [], total: '1.000,00 €' },
  { what: 'half a cent', value: 1.5, positions: [sold(1.5, 19)], taxes: ['MwSt 19%|0,29 €'], total: '1,79 €' },
  { what: 'credit notes', value: -1.5, positions: [sold(-1.5, 19)], taxes: ['MwSt 19%|-0,29 €'], total: '-1,79 €' },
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
    row('STANDARD', { internalText: 'roh' }),
    row('STANDARD', { insteadOfTotalPrice: 'inklusive' }),
    row('TEXTZEILE'),
    row('SEITENUMBRUCH'),
    row('ZWISCHENSUMME'),
    row('TITELSUMME'),
  ]
  const table = (kind: DocumentKind) => paper(kind, {}, positions).filter((line) => /^(Pos\.|1)\|/.test(line))
  expect(table('offer')).toEqual([
    'Pos.|Artikelbezeichnung|Menge|Einzel/€|Gesamt/€',
    '1|TITEL|||',
    '1|STANDARD roh|1,5 m|1.234,50|1.851,75',
    '1|STANDARD|1,5 m|1.234,50|inklusive',
    '1|TEXTZEILE|||',
    'Pos.|Artikelbezeichnung|Menge|Einzel/€|Gesamt/€',
    '1|ZWISCHENSUMME|||1.851,75',
    '1|TITELSUMME|||1.851,75',
  ])
  expect(table('deliveryNote').slice(0, 3)).toEqual([
    'Pos.|Artikelbezeichnung|Menge',
    '1|TITEL|',
    '1|STANDARD roh|1,5 m',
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
