// Travel expenses: reports of trips with their receipts, parked, closed and booked.
import type { Row } from '../store.ts'
import type { Kit } from './kit.ts'
import { about, subjectsOf } from './subjects.ts'
import * as texts from './texts.ts'
import { supplierOf } from './users.ts'

const days = (from: unknown, count: number) => new Date(Date.parse(String(from)) + count * 864e5).toISOString()

const receiptKinds: [name: string, type: string, vat: number, from: number, to: number][] = [
  ['Taxi und Bahn', 'FAHRTKOSTEN', 7, 8, 160],
  ['Hotel', 'UEBERNACHTUNG', 7, 69, 240],
  ['Bewirtung', 'BEWIRTUNG', 19, 25, 310],
  ['Verpflegung', 'VERPFLEGUNG', 19, 6, 45],
  ['Parken und Sonstiges', 'SONSTIGE', 19, 2, 40],
]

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

  later('travelExpenses', (r) =>
    workingHours(r, howMany(90)).map((datum, index, { length }): Row => {
      const isClosed = index < length - 12
      const benutzerCode = r.int(1, 11)
      const sum = r.euro(40, 900)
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
        reisebeginn: days(datum, -3),
        reiseende: days(datum, -2),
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
        abschlussDatum: isClosed ? days(datum, 5) : null,
        uebernahmeREDatum: index < length - 25 ? days(datum, 9) : null,
        belegSumme: sum,
        auszahlungsbetrag: sum,
      }
    }),
  )
  later('travelReceipts', (r) => {
    let code = 0
    return all('travelExpenses').flatMap((report, index) =>
      Array.from({ length: index === 4 ? 1 : r.int(1, 5) }, (): Row => {
        const kind = r.int(0, receiptKinds.length - 1)
        const [name, , vat, from, to] = receiptKinds[kind]!
        const expenditure = r.euro(from, to)
        const project = get('project', report.projektCode)
        const waehrungscode = r.chance(0.06) ? r.int(2, 4) : 1
        return {
          code: ++code,
          belegnummer: code,
          datum: days(report.reisebeginn, r.int(0, 1)),
          bezeichnung: `${name} ${r.pick(['Hannover', 'Ulm', 'Kassel', 'Basel', 'Erfurt'])}`,
          ausgabe: expenditure,
          einnahme: 0,
          anzahl: 1,
          betragBrutto1: expenditure,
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
          waehrungscode,
          kurs: waehrungscode === 1 ? 1 : waehrungscode === 2 ? 1.05 : waehrungscode === 3 ? 0.93 : null,
          projektCode: project?.code ?? 0,
          kostenst: r.int(1, 4),
          reisekostenabrechnungcode: index === 4 ? 0 : report.code,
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
  })
}
