// Sales statistics, and the key figures of a month compared with the previous year.
import { own } from '../context.ts'
import { sumOf } from '../positions.ts'
import type { Row, Store } from '../store.ts'

/** "2026-04", so that months can be compared as texts. */
type Month = string
const monthOf = (date: unknown): Month => String(date).slice(0, 7)
const firstDay = (month: Month) => `${month}-01T00:00:00`
const addMonths = (month: Month, count: number): Month => {
  const [year, number] = month.split('-').map(Number)
  return new Date(Date.UTC(year!, number! - 1 + count)).toISOString().slice(0, 7)
}
const monthsFrom = (first: Month, count: number) => Array.from({ length: count }, (_, index) => addMonths(first, index))

/** The first month of the business year that contains a month. */
function businessYearOf(store: Store, month: Month): Month {
  const setting = store.all('generalSettings').find(({ name }) => name === 'Beginn Geschäftsjahr')
  const start = String(Number(setting?.wert) || 1).padStart(2, '0')
  return `${Number(month.slice(0, 4)) - Number(month.slice(5) < start)}-${start}`
}

/** Converts an amount to the company's own currency at the rate of the document. 0 without a rate, as in lists. */
const inOwnMoney = (amount: unknown, { kurs }: Row) => sumOf([Number(amount ?? 0) * Number(kurs ?? 0)])
const valueOf = (document: Row) => inOwnMoney(document.wert, document)

interface Wanted {
  onlyRaInvoices?: boolean | null
  costCenterFilter?: number | null
  customerCode?: number | null
}
const invoices = (store: Store, { onlyRaInvoices, costCenterFilter, customerCode }: Wanted) =>
  store
    .all('invoice')
    .filter(
      ({ ra, kostenstelleCode, hauptadresseCompanyCode }) =>
        (!onlyRaInvoices || ra) &&
        (!costCenterFilter || kostenstelleCode === costCenterFilter) &&
        (!customerCode || hauptadresseCompanyCode === customerCode),
    )

interface Sale {
  month: Month
  code: unknown
  amount: number
}

/** One column per month. All columns have the same rows in the same order, even if the value is 0. */
function byMonth(sales: Sale[], { rangeStart, rangeEnd }: Row, recordOf: (code: unknown) => Row) {
  const months = monthsFrom(monthOf(rangeStart), 1200).filter((month) => month <= monthOf(rangeEnd ?? rangeStart))
  const shown = sales.filter(({ month }) => months.includes(month))
  const codes = [...new Set(shown.map(({ code }) => code))]
  const amounts = new Map<string, number[]>()
  for (const { month, code, amount } of shown) {
    const key = `${month} ${code}`
    amounts.set(key, [...(amounts.get(key) ?? []), amount])
  }
  return {
    start: rangeStart,
    end: rangeEnd,
    timeSpanUnit: 'MONTH',
    columnCount: months.length,
    columns: months.map((month) => ({
      rangeStart: firstDay(month),
      rangeEnd: firstDay(addMonths(month, 1)),
      name: month,
      rowCount: codes.length,
      rows: codes.map((objCode) => ({
        date: firstDay(month),
        objCode,
        amount: sumOf(amounts.get(`${month} ${objCode}`) ?? []),
        ...recordOf(objCode),
      })),
    })),
  }
}

const percent = (now: number, before: number) =>
  // The server sends infinite values as text.
  before ? ((now - before) / Math.abs(before)) * 100 : now ? `${now < 0 ? '-' : ''}Infinity` : 0

/** The sales for each record in a field of the invoices. `answer` is the name of the record in the response. */
const salesBy = (field: string, entity: string, answer: string) =>
  own((args, { store }) => {
    const sales = invoices(store, args).map((invoice) => ({
      month: monthOf(invoice.datum),
      code: invoice[field],
      amount: valueOf(invoice),
    }))
    return byMonth(sales, args, (code) => ({ [answer]: store.get(entity, code) }))
  })

export default {
  statisticSalesAmountByCustomer: salesBy('hauptadresseCompanyCode', 'customer', 'kunde'),
  statisticSalesAmountByCostCenter: salesBy('kostenstelleCode', 'costCenter', 'costCenter'),
  // Positions without an article do not count as sales of an article.
  statisticSalesAmountByItem: own((args, { store }) => {
    const sales = invoices(store, args).flatMap((invoice) =>
      (invoice.positionen as Row[])
        .filter(({ artikelCode, posCode }) => artikelCode && !posCode)
        .map(({ artikelCode, gesamtpreis }) => ({
          month: monthOf(invoice.datum),
          code: artikelCode,
          amount: inOwnMoney(gesamtpreis, invoice),
        })),
    )
    return byMonth(sales, args, (code) => ({ artikel: store.get('article', code) }))
  }),
  // Business years, named after the calendar year in which they start.
  statisticSalesAmountByYear: own((args, { store }) => {
    const counted = invoices(store, args)
    const begin = businessYearOf(store, '2000-12').slice(5)
    return (args.years as number[]).map((year) => {
      const months = monthsFrom(`${year}-${begin}`, 12)
      return {
        start: firstDay(months[0]!),
        end: firstDay(addMonths(months[0]!, 12)),
        items: months.map((month) => ({
          month: firstDay(month),
          amount: sumOf(counted.filter(({ datum }) => monthOf(datum) === month).map(valueOf)),
        })),
      }
    })
  }),

  getManagementDashboard: own(({ rangeStart, rangeEnd }, { store }) => {
    const months = monthsFrom(monthOf(rangeStart), 12).filter((month) => month <= monthOf(rangeEnd ?? rangeStart))
    const sums =
      (entity: string, value = valueOf) =>
      (month: Month) =>
        sumOf(
          store
            .all(entity)
            .filter(({ datum }) => monthOf(datum) === month)
            .map(value),
        )
    const revenue = sums('invoice')
    const goods = sums('order')
    const figures: Record<string, (month: Month) => number> = {
      Auftragseingang: sums('contract'),
      Umsatz: revenue,
      Wareneinsatz: (month) => -goods(month),
      Rohertrag: (month) => sumOf([revenue(month), -goods(month)]),
      'Eingangsrechnungen, netto': sums('inboundInvoice', ({ rBetrag, rMwst }) =>
        sumOf([Number(rBetrag), -Number(rMwst)]),
      ),
    }
    return Object.entries(figures).flatMap(([kennzahl, figure]) =>
      months.map((month) => ({
        kennzahl,
        jahr: Number(month.slice(0, 4)),
        monat: Number(month.slice(5)),
        wert: figure(month),
      })),
    )
  }),

  getCompanyKpis: own((args, { store }) => {
    const { date, onlyRa, calcEoMSalesAmountYear, calcEoMSalesAmountMonth } = args
    const { calcEoMOrderAmountYear, calcEoMOrderAmountMonth } = args
    const day = String(date ?? new Date().toISOString()).slice(0, 10)
    const month = monthOf(day)
    const year = businessYearOf(store, month)
    const yearBefore = (text: string) => `${Number(text.slice(0, 4)) - 1}${text.slice(4)}`
    /** Selects rows from the start of a month to this day, or to the end of its month. */
    const within = (first: Month, last: string, isWholeMonth: unknown) => {
      const end = isWholeMonth ? `${monthOf(last)}-31` : last
      return ({ datum }: Row) => monthOf(datum) >= first && String(datum).slice(0, 10) <= end
    }
    const sum = (rows: Row[], value = valueOf) => sumOf(rows.map(value))
    const compared = (rows: Row[], first: Month, isWholeMonth: unknown) => {
      const now = sum(rows.filter(within(first, day, isWholeMonth)))
      const before = sum(rows.filter(within(yearBefore(first), yearBefore(day), isWholeMonth)))
      return { now, before, variation: percent(now, before) }
    }
    const billed = invoices(store, { onlyRaInvoices: onlyRa })
    const ordered = store.all('contract')
    const sales = {
      month: compared(billed, month, calcEoMSalesAmountMonth),
      year: compared(billed, year, calcEoMSalesAmountYear),
    }
    const orders = {
      month: compared(ordered, month, calcEoMOrderAmountMonth),
      year: compared(ordered, year, calcEoMOrderAmountYear),
    }

    const thisYear = within(year, day, true)
    const lastYearUntilNow = within(yearBefore(year), yearBefore(day), true)
    const wholeLastYear = within(yearBefore(year), `${addMonths(year, -1)}-31`, true)
    const total = (entity: string, isCounted: (row: Row) => boolean, field: string) =>
      sumOf(
        store
          .all(entity)
          .filter(isCounted)
          .map((row) => Number(row[field] ?? 0)),
      )

    const firstInvoices = new Map<unknown, Row>()
    for (const invoice of billed) {
      const first = firstInvoices.get(invoice.hauptadresseCompanyCode)
      if (!first || String(invoice.datum) < String(first.datum))
        firstInvoices.set(invoice.hauptadresseCompanyCode, invoice)
    }
    /** The sales to customers whose first invoice is in this period. */
    const newCustomers = (isCounted: (row: Row) => boolean) => {
      const amounts = [...firstInvoices]
        .filter(([, first]) => isCounted(first))
        .map(([code]) => sum(billed.filter((row) => row.hauptadresseCompanyCode === code && isCounted(row))))
      const between = (above: number, upTo: number) =>
        amounts.filter((amount) => amount > above && amount <= upTo).length
      return {
        sum: sumOf(amounts),
        upTo1k: between(-Infinity, 1_000),
        upTo10k: between(1_000, 10_000),
        upTo30k: between(10_000, 30_000),
        from30k: between(30_000, Infinity),
      }
    }
    const [newNow, newBefore] = [newCustomers(thisYear), newCustomers(wholeLastYear)]

    const opportunities = store.all('salesOpportunities').filter(({ status }) => status === 'ACTIVE')
    // Companies with an offer but without any invoice.
    const prospects = (isCounted: (row: Row) => boolean) =>
      new Set(
        store
          .all('offer')
          .filter((row) => isCounted(row) && !firstInvoices.has(row.hauptadresseCompanyCode))
          .map(({ hauptadresseCompanyCode }) => hauptadresseCompanyCode),
      ).size
    const openItems = (entity: string, dueField: string) => {
      const open = store.all(entity).filter(({ remainingAmount }) => remainingAmount)
      const due = open.filter((row) => String(row[dueField]) < new Date().toISOString())
      const left = (rows: Row[]) => sum(rows, ({ remainingAmount }) => Number(remainingAmount))
      return { all: left(open), due: left(due) }
    }
    const [ofCustomers, ofSuppliers] = [openItems('ra', 'faelligDatum'), openItems('inboundInvoice', 'faelligDatum')]

    return {
      salesAmountCurrentMonth: sales.month.now,
      salesAmountCurrentMonthLastYear: sales.month.before,
      salesAmountVariationMonthPercent: sales.month.variation,
      salesAmountCurrentYear: sales.year.now,
      salesAmountLastYear: sales.year.before,
      salesAmountVariationYearPercent: sales.year.variation,
      incommingOrdersAmountCurrentMonth: orders.month.now,
      incommingOrdersAmountCurrentMonthLastYear: orders.month.before,
      incommingOrdersAmountVariationMonthPercent: orders.month.variation,
      incommingOrdersAmountCurrentYear: orders.year.now,
      incommingOrdersAmountLastYear: orders.year.before,
      incommingOrdersAmountVariationYearPercent: orders.year.variation,
      sickDaysCurrentYear: total('sickness', thisYear, 'menge'),
      sickDaysLastYear: total('sickness', wholeLastYear, 'menge'),
      sickDaysLastYearUntilDate: total('sickness', lastYearUntilNow, 'menge'),
      holidaysCurrentYear: total('vacation', thisYear, 'menge'),
      holidaysLastYear: total('vacation', wholeLastYear, 'menge'),
      holidaysLastYearUntilDate: total('vacation', lastYearUntilNow, 'menge'),
      timeTrackingProjectHoursCurrentYear: total('timeTracking', thisYear, 'anzahl'),
      timeTrackingProjectLastYearUntilDate: total('timeTracking', lastYearUntilNow, 'anzahl'),
      countProspectiveCustomerCurrentYear: prospects(thisYear),
      countProspectiveCustomerLastYear: prospects(wholeLastYear),
      countOpenOffers: store.all('offer').filter(({ abgeschlossen, abgelehnt }) => !abgeschlossen && !abgelehnt).length,
      countOpenOpportunities: opportunities.length,
      amountOpenOpportunities: sum(opportunities, ({ wert }) => Number(wert)),
      amountOpenOpportunitiesRated: sum(opportunities, ({ wertAuftrag }) => Number(wertAuftrag)),
      amountVacantPositionsCustomer: ofCustomers.all,
      amountVacantPositionsCustomerDue: ofCustomers.due,
      amountVacantPositionsSupplier: ofSuppliers.all,
      amountVacantPositionsSupplierDue: ofSuppliers.due,
      salesAmountNewCustomerCurrentYear: newNow.sum,
      countNewCustomerUpTo1kCurrentYear: newNow.upTo1k,
      countNewCustomerUpTo10kCurrentYear: newNow.upTo10k,
      countNewCustomerUpTo30kCurrentYear: newNow.upTo30k,
      countNewCustomerFrom30kCurrentYear: newNow.from30k,
      salesAmountNewCustomerLastYear: newBefore.sum,
      countNewCustomerUpTo1kLastYear: newBefore.upTo1k,
      countNewCustomerUpTo10kLastYear: newBefore.upTo10k,
      countNewCustomerUpTo30kLastYear: newBefore.upTo30k,
      countNewCustomerFrom30kLastYear: newBefore.from30k,
    }
  }),
}
