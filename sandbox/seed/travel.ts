// Travel expense reports with their receipts: parked, closed and booked.
import { sumOf } from '../positions.ts'
import type { Row } from '../store.ts'
import { type Kit, plusDays } from './kit.ts'
import type { Random } from './random.ts'
import { about, subjectsOf } from './subjects.ts'
import * as texts from './texts.ts'
import { supplierOf } from './users.ts'

const receiptKinds: [name: string, type: string, vat: number, from: number, to: number][] = [
  ['Taxi und Bahn', 'FAHRTKOSTEN', 7, 8, 160],
  ['Hotel', 'UEBERNACHTUNG', 7, 69, 240],
  ['Bewirtung', 'BEWIRTUNG', 19, 25, 310],
  ['Verpflegung', 'VERPFLEGUNG', 19, 6, 45],
  ['Parken und Sonstiges', 'SONSTIGE', 19, 2, 40],
]

/** The exchange rates to euros. Pounds have none. */
const rates = [0, 1, 1.05, 0.93, null]

function expenseOf(r: Random) {
  const kind = r.int(0, receiptKinds.length - 1)
  const [, , , from, to] = receiptKinds[kind]!
  return { kind, amount: r.euro(from, to), currency: r.chance(0.06) ? r.int(2, 4) : 1 }
}

export function seedTravel(kit: Kit) {
  const { many: howMany, later, workingHours, get, all, pointing, put, file } = kit
  const { any } = subjectsOf(kit)
  put(
    'travelCostInvoiceKind',
    receiptKinds.map(([name, typeOfReceiptType, vat1], index) => ({
      code: index + 1,
      name,
      typeOfReceiptType,
      vat1,
      vat2: 0,
      vat3: 0,
      ledgerAccount1: 4660,
    })),
  )
  put(
    'travelCostInvoiceKindTransportCost',
    ['Bahn', 'Taxi', 'Flug', 'Mietwagen'].map((name, index) => ({
      code: index + 1,
      name,
      vat1: index === 2 ? 19 : 7,
      ledgerAccount1: 4660,
    })),
  )
  put(
    'travelExpenseReportPaymentMethod',
    ['Bar verauslagt', 'Firmenkarte', 'Private Karte'].map((name, index) => ({
      code: index + 1,
      name,
      ledgerAccountCode: 7,
    })),
  )

  /** The expenses of each report. Its total and its receipts are created from them, so that they match. */
  const expenses = new Map<unknown, ReturnType<typeof expenseOf>[]>()
  later('travelExpenses', (r) =>
    workingHours(r, howMany(90)).map((datum, index, { length }): Row => {
      const isClosed = index < length - 12
      const benutzerCode = r.int(1, 11)
      const spent = Array.from({ length: r.int(1, 5) }, () => expenseOf(r))
      const sum = sumOf(spent.map(({ amount, currency }) => amount * (rates[currency] ?? 0)))
      expenses.set(index + 1, spent)
      return {
        code: index + 1,
        datum,
        insertTime: datum,
        notiz: texts.vary(
          r,
          r.pick(['Montage {ort}', 'Kundenbesuch {maschine}', 'Messe', 'Schulung beim Lieferanten']),
        ),
        reisezweck: 'Kundentermin',
        ort: 'Vor Ort',
        reisebeginn: plusDays(datum, -3),
        reiseende: plusDays(datum, -2),
        benutzer: get('user', benutzerCode),
        bCode: benutzerCode,
        ...about('travelExpenses', {
          ...any(r, { projects: 0.6 }),
          type: 'LIEFERANT',
          company: supplierOf(benutzerCode),
          contact: pointing('contact', 'geschaeftspartnerCode', supplierOf(benutzerCode)).find(
            ({ sdObjType }) => sdObjType === 'LIEFERANT',
          )?.code as number,
        }),
        abschlussBCode: isClosed ? 2 : 0,
        abschlussDatum: isClosed ? plusDays(datum, 5) : null,
        uebernahmeREDatum: index < length - 25 ? plusDays(datum, 9) : null,
        belegSumme: sum,
        auszahlungsbetrag: sum,
      }
    }),
  )
  later('travelReceipts', (r) => {
    let code = 0
    const receipts = all('travelExpenses').flatMap((report) =>
      expenses.get(report.code)!.map(({ kind, amount, currency }): Row => {
        const [name, , vat] = receiptKinds[kind]!
        const project = get('project', report.projektCode)
        return {
          code: ++code,
          belegnummer: code,
          datum: plusDays(report.reisebeginn, r.int(0, 1)),
          bezeichnung: `${name} ${r.pick(['Hannover', 'Ulm', 'Kassel', 'Basel', 'Erfurt'])}`,
          ausgabe: amount,
          einnahme: 0,
          anzahl: 1,
          betragBrutto1: amount,
          betragBrutto2: 0,
          betragBrutto3: 0,
          mwst: vat,
          mwst1: vat,
          mwst2: 0,
          mwst3: 0,
          sachkonto: 4660,
          ledgerAccount1: get('ledgerAccount', 7),
          benutzercode: report.bCode,
          belegartCode: kind + 1,
          belegartFahrtkostenCode: kind ? 0 : r.int(1, 4),
          zahlungsart: r.int(1, 3),
          waehrungscode: currency,
          kurs: rates[currency],
          projektCode: project?.code ?? 0,
          kostenst: r.int(1, 4),
          reisekostenabrechnungcode: report.code,
          file: r.chance(0.8)
            ? [
                {
                  __typename: 'Datei',
                  code,
                  name: `Beleg ${code}.jpg`,
                  localFilename: `Beleg ${code}.jpg`,
                  fileInfos: file(`Beleg ${code}.jpg`, code),
                },
              ]
            : [],
        }
      }),
    )
    // One receipt does not belong to a report yet.
    return [...receipts, { ...receipts[4], code: ++code, belegnummer: code, reisekostenabrechnungcode: 0 }]
  })
}
