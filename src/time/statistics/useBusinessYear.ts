import { DateTime } from 'luxon'
import { useState } from 'react'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { dayOf } from '../../i18n/dates.ts'
import { useDebounced } from '../../lib/useDebounced.ts'
import { useToday } from '../../lib/useToday.ts'
import { businessYearStart } from './businessYear.ts'

/** Since when there are figures: the day of the first invoice, or today while there is none. */
export function useFirstInvoiceDate() {
  const { data, pending } = useDataProvider(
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
  const today = DateTime.fromISO(useToday())
  const day = dayOf(data[0]?.date as string | undefined)
  return { firstInvoice: day ? DateTime.fromISO(day) : today, hasInvoices: !!day, pending }
}

/** When the company's business year begins; undefined where nobody has said so. */
export function useBusinessYear() {
  const { data, pending } = useDataProvider({
    once: true,
    entity: 'generalSettings',
    data: { id: null, value: null },
    vars: { name: ['Beginn Geschäftsjahr'] },
  })
  const month = Number(data[0]?.value)
  const firstMonth = month >= 1 && month <= 12 ? month : undefined
  return { firstMonth, current: businessYearStart(DateTime.fromISO(useToday()), firstMonth), pending }
}

/** Stepping quickly through the years sends one request. */
const STEPPING = 200

/** The business year that a statistic shows: the present one, until somebody chooses another. */
export function useChosenBusinessYear() {
  const { firstMonth, current, pending } = useBusinessYear()
  const { firstInvoice } = useFirstInvoiceDate()
  const [chosen, choose] = useState<DateTime>()
  const start = useDebounced(chosen, STEPPING) ?? current
  return {
    /** For the control with which it is chosen. */
    picker: {
      unit: 'year',
      label: 'COMMON.BUSINESS_YEAR',
      value: chosen ?? current,
      min: businessYearStart(firstInvoice, firstMonth),
      max: current,
      onChange: choose,
    } as const,
    /** Its twelve months, as the server's queries take them. */
    range: { rangeStart: start.toISODate(), rangeEnd: start.plus({ months: 11 }).endOf('month').toISODate() },
    /** Nobody knows yet when it begins. */
    isWaiting: pending,
  }
}
