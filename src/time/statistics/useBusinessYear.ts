import { DateTime } from 'luxon'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { dayOf } from '../../i18n/dates.ts'
import { useToday } from '../../lib/useToday.ts'
import { businessYearStart } from './businessYear.ts'
import { useChosenPeriod } from './useChosenPeriod.ts'

/** Since when there are figures: the day of the first invoice, or today while there is none. */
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
    false,
    1,
  )
  const day = dayOf(data[0]?.date)
  const today = useToday()
  return { firstInvoice: DateTime.fromISO(day ?? today), hasInvoices: !!day, answer }
}

/** When the company's business year begins; no month where nobody has said so. */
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

/** The business year that a statistic shows. */
export function useChosenBusinessYear() {
  const { firstMonth, current, answer } = useBusinessYear()
  const { firstInvoice } = useFirstInvoiceDate()
  const { picker, asked } = useChosenPeriod(current)
  return {
    /** For the control with which it is chosen. */
    picker: {
      ...picker,
      unit: 'year',
      label: 'COMMON.BUSINESS_YEAR',
      min: businessYearStart(firstInvoice, firstMonth),
    } as const,
    /** Its twelve months, as the server's queries take them. */
    range: { rangeStart: asked.toISODate(), rangeEnd: asked.plus({ months: 11 }).endOf('month').toISODate() },
    /** Before it is there, nobody knows when the year begins. */
    beginning: answer,
  }
}
