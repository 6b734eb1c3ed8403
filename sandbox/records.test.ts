// @vitest-environment node
import { expect, test } from 'vitest'
import { ratesOf, sumOf } from './positions.ts'
import { Sandbox } from './sandbox.ts'
import type { Row } from './store.ts'

const sandbox = new Sandbox({ today: '2026-03-18' })
const store = sandbox.store(1)

const cents = (amount: unknown) => Math.round(Number(amount) * 100)
const total = (rows: Row[], field: string) => rows.reduce((sum, row) => sum + cents(row[field] ?? 0), 0)

test('documents, ledgers and payments have exact sums', () => {
  for (const kind of ['calculation', 'offer', 'contract', 'deliveryNote', 'invoice', 'demand', 'order']) {
    const wrong = store.all(kind).filter((document) => {
      const positions = (document.positionen as Row[]).filter(
        ({ posCode, positionsArt }) => !posCode && !/SUMME/.test(String(positionsArt)),
      )
      return total(positions, 'gesamtpreis') !== cents(document.wert)
    })
    expect(wrong.map(({ code }) => code)).toEqual([])
  }
  for (const entry of store.all('ra')) {
    expect(total(entry.splittings as Row[], 'betrag')).toBe(cents(entry.betrag))
    expect(total(entry.payments as Row[], 'summe') + cents(entry.remainingAmount)).toBe(cents(entry.betrag))
  }
  for (const invoice of store.all('inboundInvoice')) {
    const listed = store.get('reViewModel', invoice.code)!
    expect(cents(listed.netValue) + cents(listed.valueVat)).toBe(cents(listed.amountGross))
    expect(total(invoice.payments as Row[], 'amount') + cents(listed.valueNotPayed)).toBe(cents(listed.amountGross))
  }
})

test('the total of a travel expense report is the sum of its receipts', () => {
  for (const report of store.all('travelExpenses')) {
    const receipts = store.all('travelReceipts').filter((row) => row.reisekostenabrechnungcode === report.code)
    if (receipts.every(({ kurs }) => kurs === 1)) expect(total(receipts, 'ausgabe')).toBe(cents(report.belegSumme))
  }
})

test.each([
  ['offer', 'archivPdf', 'bruttowert'],
  ['invoice', 'archivPdf', 'bruttowert'],
  ['inboundInvoice', 'belege', 'rBetrag'],
])('the PDF of an %s shows its total', (kind, papers, total) => {
  const inEuros = store.all(kind).filter((row) => row.waehrungCode === 1 && [row[papers] ?? []].flat().length)
  expect(inEuros.length).toBeGreaterThan(100)
  for (const row of inEuros.slice(-20)) {
    const [{ fileInfos }] = [row[papers]].flat() as [{ fileInfos: { fileServiceProviderInfos: { id: string } } }]
    const printed = Buffer.from(sandbox.files.get(fileInfos.fileServiceProviderInfos.id)!.bytes).toString('latin1')
    expect(printed).toContain(`(${Number(row[total]).toLocaleString('de-DE', { minimumFractionDigits: 2 })}\xa0\x80)`)
  }
})

test('calculates tax for each rate and keeps fractions of a cent', () => {
  const position = (anzahl: number, einzelpreis: number, mwst: number, more = {}) => ({
    anzahl,
    einzelpreis,
    mwst,
    ...more,
  })
  expect(
    ratesOf([
      position(1000, 0.0375, 19),
      position(3, 1.005, 7, { rabatt: 10 }),
      position(1, 99, 19, { posCode: 1 }),
      position(1, 99, 19, { positionsArt: 'ZWISCHENSUMME' }),
    ]),
  ).toEqual([
    { rate: 19, net: 37.5, tax: 7.13, gross: 44.63 },
    { rate: 7, net: 2.71, tax: 0.19, gross: 2.9 },
  ])
  expect(sumOf([0.1, 0.2])).toBe(0.3)
})

test('the company, contact and project of a record match, and a customer and a supplier can have the same number', () => {
  for (const [entity, type, company, person] of [
    ['note', 'sDObjType', 'sDObjMemberCode', 'ansprpCode'],
    ['ticket', 'sDObjType', 'sDObjMemberCode', 'ansprechpartnerCode'],
    ['offer', 'hauptadresseCompanyType', 'hauptadresseCompanyCode', 'hauptadresseApCode'],
  ] as const)
    for (const row of store.all(entity)) {
      const contact = store.get('contact', row[person])
      if (contact) expect([contact.sdObjType, contact.geschaeftspartnerCode]).toEqual([row[type], row[company]])
      const project = store.get('project', row.projektCode)
      if (project) expect(['KUNDE', project.kundenCode]).toEqual([row[type], row[company]])
    }

  const [customer, supplier] = [store.get('customer', 18)!, store.get('supplier', 18)!]
  expect([customer.nummer, supplier.nummer]).toEqual([10018, 10018])
  const ofBoth = store.pointing('note', 'sDObjMemberCode', 18)
  expect(new Set(ofBoth.map(({ sDObjType }) => sDObjType))).toEqual(new Set(['KUNDE', 'LIEFERANT']))
})
