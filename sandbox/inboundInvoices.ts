// Incoming invoices in the form of their list, with states that depend on amounts and dates.
import { cents, sumOf } from './positions.ts'
import type { Row, Store } from './store.ts'

/** Adds the paid and the remaining amount. */
export function withPayments({ rBetrag, payments }: Row): Row {
  const gross = Number(rBetrag ?? 0)
  const paid = sumOf(((payments ?? []) as Row[]).map(({ amount }) => Number(amount ?? 0)))
  return { bezahltSumme: paid, remainingAmount: cents(gross - paid), paid: !!paid && paid === gross }
}

const classes = [720, 360, 180, 90, 60, 30, 20, 10, 0]

export function listedInvoice(invoice: Row, store: Store, today = new Date().toISOString()): Row {
  const gross = Number(invoice.rBetrag ?? 0)
  const tax = Number(invoice.rMwst ?? 0)
  const paid = Number(invoice.bezahltSumme ?? 0)
  const open = cents(gross - paid)
  const bookings = (invoice.buchungen ?? []) as Row[]
  const booked = sumOf(bookings.map(({ anteilDM }) => Number(anteilDM ?? 0)))
  const dueDays = Math.floor((Date.parse(today) - Date.parse(String(invoice.faelligDatum))) / 864e5)
  const isLate = open !== 0 && dueDays > 0
  const isCredit = gross < 0
  const state = !open ? 'PAYED' : paid ? 'PARTIAL_PAYED' : 'OPEN'
  const discount = Number(invoice.skontoProzent ?? 0)
  return {
    code: invoice.code,
    sdObjMemberCode: invoice.sDObjMemberCode,
    supplier: store.get('supplier', invoice.sDObjMemberCode),
    invoiceNumber: invoice.rNummer,
    originalInvoiceNumber: invoice.rNummerbeiLieferant,
    reference: invoice.referenz,
    text: invoice.notiz,
    invoiceDate: invoice.datum,
    dateOfReceipt: invoice.eingangsDatum,
    bookingDate: invoice.buchungsDatum,
    dueDate: invoice.faelligDatum,
    dueDays: isLate ? dueDays : 0,
    dueClassified: isLate ? `MORE_THEN_${classes.find((least) => dueDays > least)}` : 'NULL',
    invoiceType: invoice.belegart,
    amountGross: gross,
    netValue: cents(gross - tax),
    valueVat: tax,
    valueNotPayed: open,
    isPayed: !open,
    paymentStatus: !gross ? 'ZERO_INVOICE' : isCredit ? `${state}_CREDIT` : isLate && !paid ? 'DUE' : state,
    accountingStatus: !booked ? 'NOT_ACCOUNTED' : booked === gross ? 'ACCOUNTED' : 'PARTIAL_ACCOUNTED',
    inAccounting: !!invoice.datev,
    discountPerCent: discount,
    discountDate: invoice.skontoDatum,
    deductionDiscount: cents((gross * discount) / 100),
    exchangeRate: invoice.kurs,
    originalCurrencyValue: invoice.rBetragFremd,
    currencyCode: invoice.waehrungCode,
    currency: store.get('currency', invoice.waehrungCode),
    paymentCode: invoice.zahlungsCode,
    payment: store.get('paymentKind', invoice.zahlungsCode),
    permitState: invoice.freigabeBCode ? 'APPROVED' : invoice.sperrungBcode ? 'REJECTED' : 'EMPTY',
    permitNote: invoice.freigabeNotiz,
    permitByUserCode: invoice.freigabeBCode,
    permitByUser: store.get('user', invoice.freigabeBCode),
    userCode: invoice.benutzerCode,
    user: store.get('user', invoice.benutzerCode),
  }
}

/** Updates the list when an invoice changes. */
export const keepListed = (store: Store) =>
  store.listen(({ entity, type, key, row, by }) => {
    if (entity !== 'inboundInvoice') return
    if (type === 'ITEM_DELETED') store.remove('reViewModel', key, by)
    else store.put('reViewModel', listedInvoice(row, store), { by })
  })
