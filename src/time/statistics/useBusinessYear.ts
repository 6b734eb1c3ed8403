import { DateTime } from 'luxon'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { dayOf } from '../../i18n/dates.ts'
import { useToday } from '../../lib/useToday.ts'
import { businessYearStart } from './businessYear.ts'
import { useChosenPeriod } from './useChosenPeriod.ts'

/** The date of the first invoice, which is the earliest date with figures; today if there is none. */
export function useFirstInvoiceDate() {
  const { data, ...answer } = useDataProvider(
    {
      once: true,
      entity: 'invoice',
      operationName: 'GetFirstInvoice',
      data: { id: null, date: null },
      sort: [{ field: 'date', direction: 'ASCENDING' }],
      vars: { queryPage: 0 },
    },
    1,
  )
  const day = dayOf(data[0]?.date)
  const today = useToday()
  return { firstInvoice: DateTime.fromISO(day ?? today), hasInvoices: !!day, answer }
}

/** The first month of the company's business year; undefined if it is not configured. */
export function useBusinessYear() {
  const { data, ...answer } = useDataProvider({
    once: true,
    entity: 'generalSettings',
    data: { id: null, value: null },
    vars: { name: ['Beginn Geschäftsjahr'] },
  })
  const month = Number(data[0]?.value)
  const firstMonth = month >= 1 && month <= 12 ? month : undefined
  return { firstMonth, current: businessYearStart(DateTime.fromISO(useToday()), firstMonth), answer }
}

export function useChosenBusinessYear() {
  const { firstMonth, current, answer } = useBusinessYear()
  const { firstInvoice } = useFirstInvoiceDate()
  const { picker, asked } = useChosenPeriod(current)
  return {
    /** The props of the period picker. */
    picker: {
      ...picker,
      unit: 'year',
      label: 'COMMON.BUSINESS_YEAR',
      min: businessYearStart(firstInvoice, firstMonth),
    } as const,
    /** The twelve months as variables of the server's queries. */
    range: { rangeStart: asked.toISODate(), rangeEnd: asked.plus({ months: 11 }).endOf('month').toISODate() },
    /** The answer that contains the first month of the business year. */
    beginning: answer,
  }
}
