// Incoming invoices, the ledger of outgoing invoices, contracts and production orders.

import { addressTexts } from '../documentHead.ts'
import { listedInvoice } from '../inboundInvoices.ts'
import { documentPdf } from '../papers.ts'
import { cents, ratesOf, sumOf } from '../positions.ts'
import type { Row, Store } from '../store.ts'
import { type Kit, plusDays, seedKit } from './kit.ts'
import { subjectsOf } from './subjects.ts'
import * as texts from './texts.ts'

const { many } = seedKit

/** Costs without an order, with their accounts. */
const costs: [text: string, account: number, from: number, to: number][] = [
  ['Strom und Gas', 10, 900, 4200],
  ['Fracht {woche}', 8, 60, 900],
  ['Bürobedarf', 5, 20, 400],
  ['Montage durch Fremdfirma, {ort}', 9, 1200, 14000],
  ['Reisekosten', 7, 80, 1500],
]

export function seedLedgers(kit: Kit, store: Store) {
  const { many: howMany, later, workingHours, get, all, pointing, day, paper } = kit
  const { company } = subjectsOf(kit)
  const today = day(0, 12)

  /** The data of an incoming invoice, with the net amounts by tax rate. */
  type Bill = {
    date: string
    supplier: unknown
    note: string
    account: number
    net: { rate: number; net: number }[]
    delivery?: Row
    project?: unknown
  }

  later('inboundInvoice', (r) => {
    const ofDeliveries = all('inboundDeliveryNote').map(
      (delivery): Bill => ({
        date: plusDays(delivery.datum, 4),
        supplier: delivery.hauptadresseCompanyCode,
        note: String(delivery.notiz),
        account: 4,
        net: ratesOf(delivery.positionen as Row[]),
        delivery,
        project: delivery.projektCode,
      }),
    )
    const others = workingHours(r, howMany(260)).map((date): Bill => {
      const [text, account, from, to] = r.pick(costs)
      return {
        date,
        supplier: company(r, 'LIEFERANT').company,
        note: texts.vary(r, text),
        account,
        net: [{ rate: 19, net: r.euro(from, to) }],
      }
    })
    return [...ofDeliveries, ...others]
      .filter(({ date }) => date < day(0, 23))
      .sort((a, b) => (a.date < b.date ? -1 : 1))
      .map(({ date, supplier, note, account, net, delivery, project }, index) => {
        const code = index + 1
        // Some are credit notes, one is over 0 euros, and some are in dollars.
        const sign = code % 60 === 0 ? -1 : code === 30 ? 0 : 1
        const course = code % 45 === 0 ? 1.0753 : 1
        const age = (Date.parse(today) - Date.parse(date)) / 864e5
        const bookings = net.map(({ rate: mwst, net: amount }, place): Row => {
          const valueNet = cents(amount * sign)
          const mwstBetrag = cents((valueNet * mwst) / 100)
          const konto = get('ledgerAccount', account)
          return {
            __typename: 'RESachkontenSplit',
            code: code * 10 + place,
            rECode: code,
            valueNet,
            mwst,
            mwstBetrag,
            anteilDM: cents(valueNet + mwstBetrag),
            steuerschluessel: mwst === 19 ? 9 : 8,
            sachkontoCode: account,
            sachkontoNummer: konto?.nummer,
            konto,
            kostenstelleCode: 1 + (code % 4),
            kostenstelle: get('costCenter', 1 + (code % 4)),
            projektCode: project ?? 0,
            gegenkonto: 1600,
            notiz: note,
          }
        })
        const sum = (field: string) => sumOf(bookings.map((row) => Number(row[field])))
        const gross = sum('anteilDM')
        const share = age > 35 ? (code % 12 ? 1 : 0) : code % 3 ? 0 : code % 2 ? 1 : 0.5
        const paid = cents(gross * share)
        const isBooked = age > 6 && code % 25 > 0
        const payments = paid
          ? [
              {
                __typename: 'InboundInvoicePayment',
                code,
                inboundInvoiceCode: code,
                date: plusDays(date, Math.min(age, 20)),
                bookingDate: plusDays(date, Math.min(age, 20)),
                datevDate: age > 40 ? plusDays(date, 30) : null,
                amount: paid,
                text: share < 1 ? 'Abschlag' : '',
                ledgerAccountCode: 6,
                ledgerAccountNumber: 1200,
                ledgerAccount: get('ledgerAccount', 6),
                userCode: 2,
                user: get('user', 2),
              },
            ]
          : []
        const nummer = `RE-${r.int(10000, 99999)}`
        const receipt = () => {
          const isOfDelivery = delivery && sign === 1 && course === 1
          const charged = bookings.map(({ valueNet, mwst }, index) => {
            const price = cents(Number(valueNet) * course)
            return { nummer: index + 1, langtext: note, anzahl: 1, einzelpreis: price, gesamtpreis: price, mwst }
          })
          const head = { hauptadresseCompanyType: 'LIEFERANT', hauptadresseCompanyCode: supplier }
          const positionen = isOfDelivery ? delivery.positionen : charged
          const waehrungCode = course === 1 ? 1 : 3
          const notiz = isOfDelivery ? note : ''
          const bill = { ...addressTexts(head, { get }), nummer, datum: date, notiz, waehrungCode, positionen }
          return documentPdf('inboundInvoice', bill, kit)
        }
        return {
          code,
          rNummer: 90_000 + code,
          rNummerbeiLieferant: nummer,
          referenz: delivery ? String(delivery.nummer) : '',
          belegart:
            sign < 0 || code % 14
              ? 'EINGANGSRECHNUNG'
              : r.pick(['KASSENBELEG', 'ANZAHLUNGSBELEG', 'PROFORMA_KOSTENBELEG', 'REISEKOSTENABRECHNUNG']),
          notiz: note,
          datum: date,
          eingangsDatum: plusDays(date, Math.min(age, 2)),
          creationDate: date,
          insertTime: date,
          buchungsDatum: isBooked ? plusDays(date, 5) : null,
          datev: age > 40 ? plusDays(date, 35) : null,
          faelligDatum: plusDays(date, 30),
          paymentTermDays: 30,
          sDObjMemberCode: supplier,
          projektCode: project ?? 0,
          eingangslieferscheinCode: delivery?.code ?? 0,
          eingangslieferscheine: delivery ? [delivery] : [],
          bestellungen: [],
          benutzerCode: r.int(1, 11),
          createdByUserCode: r.int(1, 11),
          kostenstelle: 1 + (code % 4),
          rBetrag: gross,
          grossAmount: gross,
          rMwst: sum('mwstBetrag'),
          summe: gross,
          rBetragFremd: cents(gross * course),
          waehrungCode: course === 1 ? 1 : 3,
          kurs: course,
          zahlungsCode: 1 + (code % 6),
          skontoProzent: 2,
          skontoTg: 14,
          skontoDatum: plusDays(date, 14),
          skonto2: 0,
          skonto2Tg: 0,
          bezahltSumme: paid,
          paid: paid === gross,
          remainingAmount: cents(gross - paid),
          payments,
          buchungen: isBooked ? bookings : code % 4 ? [] : bookings.slice(0, 1),
          freigabeBCode: age > 8 ? 1 + (code % 3) : 0,
          freigabeDatum: age > 8 ? plusDays(date, 7) : null,
          freigabeNotiz: age > 8 && code % 10 === 0 ? 'Menge geprüft' : '',
          sperrungBcode: age <= 8 && code % 9 === 0 ? 2 : 0,
          belege:
            code % 6
              ? [
                  {
                    __typename: 'Datei',
                    code,
                    name: `Rechnung ${code}.pdf`,
                    localFilename: `Rechnung ${code}.pdf`,
                    fileInfos: paper(`inboundInvoice-${code}`, `Rechnung ${code}`, receipt),
                  },
                ]
              : [],
        }
      })
  })
  later('reViewModel', () => all('inboundInvoice').map((invoice) => listedInvoice(invoice, store, today)))

  later('ra', () =>
    all('invoice')
      .filter(({ ra }) => ra)
      .map((invoice, index) => {
        const code = index + 1
        const total = Number(invoice.bruttowert)
        const netto = Number(invoice.wert)
        const paid = invoice.paid ? total : code % 7 === 0 ? cents(total / 2) : 0
        const due = plusDays(invoice.datum, 30)
        return {
          code,
          rechnungCode: invoice.code,
          rechnungNummer: invoice.nummer,
          datum: invoice.datum,
          buchungsDatum: invoice.buchungsDatum,
          faelligDatum: due,
          sdObjMemberCode: invoice.hauptadresseCompanyCode,
          notiz: invoice.notiz,
          betrag: total,
          summe: total,
          mwstBetrag: cents(total - netto),
          bezehaltBetrag: paid,
          remainingAmount: cents(total - paid),
          mahnstufe: !invoice.paid && due < today ? 1 + (code % 3) : 0,
          benutzerCode: invoice.benutzerCode,
          kurs: invoice.kurs,
          waehrungCode: invoice.waehrungCode,
          skonto: 0,
          splittings: ratesOf(invoice.positionen as Row[]).map(({ rate, net, tax, gross }, place) => ({
            __typename: 'RaErloeskontoSplit',
            code: code * 10 + place,
            raCode: code,
            netto: net,
            mwstSatz: rate,
            mwstBetrag: tax,
            anteilProzent: gross,
            betrag: gross,
            steuerschluessel: rate === 19 ? 3 : 2,
            sachkonto: rate === 19 ? 8400 : 8300,
            konto: get('ledgerAccount', rate === 19 ? 1 : 2),
            kostenstelleCode: 1,
            kostenstelleItem: get('costCenter', 1),
            notiz: '',
          })),
          payments: paid
            ? [
                {
                  __typename: 'RaZahlung',
                  code,
                  raCode: code,
                  datum: plusDays(invoice.datum, 25),
                  buchungsDatum: plusDays(invoice.datum, 25),
                  summe: paid,
                  konto: 1200,
                  sachkonto: 6,
                  ledgerAccount: get('ledgerAccount', 6),
                  benutzerCode: 2,
                  createdByUser: get('user', 2),
                  notiz: paid < total ? 'Teilzahlung' : '',
                },
              ]
            : [],
        }
      }),
  )

  later('serviceContract', (r) =>
    many(howMany(70), (code) => {
      const customer = company(r, 'KUNDE')
      const start = r.int(-900, -20)
      const price = r.int(8, 240) * 50
      return {
        code,
        nummer: 5000 + code,
        wartungsvertragNummer: `WV-${5000 + code}`,
        name: texts.vary(r, 'Wartung {maschine}'),
        notiz: 'Zwei Termine im Jahr, Ersatzteile nach Aufwand.',
        hauptadresseSdObjMemberCode: customer.company,
        hauptadresseApCode: customer.contact ?? 0,
        betrag: price,
        rhytmus: r.pick(['MONATLICH', 'VIERTELJAEHRLICH', 'JAEHRLICH']),
        wartunsgvertragBegin: day(start),
        wartungsvertragEnde: day(start + 1460),
        datumNaechsteAbrechnung: day(r.int(1, 90)),
        datumKuendigung: code % 12 ? null : day(40),
        creationDate: day(start),
        creationBenutzerCode: r.int(1, 11),
        zahlungCode: 3,
        zahlungsfrist: 30,
        positionen: [
          {
            __typename: 'WartungsvertragPosition',
            code: code * 10,
            wartungsvertragCode: code,
            index: 0,
            positionsNummer: 1,
            kurztext: 'Inspektion nach Plan',
            langtext: 'Inspektion nach Plan',
            anzahl: 2,
            preis: price / 2,
            wartungspreisJahr: price,
          },
        ],
      }
    }),
  )
  later('productionContract', (r) =>
    workingHours(r, howMany(90)).map((date, index) => {
      const customer = company(r, 'KUNDE')
      const isDone = date < day(-25)
      const amount = r.int(1, 60)
      const projects = pointing('project', 'kundenCode', customer.company)
      return {
        code: index + 1,
        nummer: 6000 + index,
        name: texts.vary(r, '{teil} fertigen'),
        notiz: texts.vary(r, '{teil} für {maschine}, Lagerplatz {ort}'),
        erstelltdatum: date,
        produktionsdatum: plusDays(date, 7),
        fertigstellungsdatum: isDone ? plusDays(date, 20) : null,
        sollMenge: amount,
        istMenge: isDone ? amount : r.int(0, amount),
        status: isDone ? 'FERTIG' : 'IN_ARBEIT',
        artikelCode: r.int(1, 200),
        sDObjType: 'KUNDE',
        sDObjMemberCode: customer.company,
        ansprechpartnerCode: customer.contact ?? 0,
        bearbeiterBenutzerCode: r.int(1, 11),
        angelegtdurchBenutzerCode: r.int(1, 11),
        projektCode: projects.at(-1)?.code ?? 0,
      }
    }),
  )
}
