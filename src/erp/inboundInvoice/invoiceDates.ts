import type { FieldEffects } from '../../masks/record/fieldEffects.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { addDays, daysBetween } from '../days.ts'

/** The date from which the days of a cash discount are counted. */
export type ReferenceField = 'date' | 'receivedDate'

const discounts = [
  { days: 'skontoDurationDays', date: 'skontoDate' },
  { days: 'skonto2DurationDays', date: 'skonto2Date' },
] as const

/** Each cash discount is stored as a number of days and as a date: when one changes, the other follows. */
export function dateEffects(referenceField: () => ReferenceField): FieldEffects {
  const referenceOf = (values: FormValues): string | undefined => values[referenceField()] || undefined
  const effects: FieldEffects = {
    // An invoice cannot be due before it was received.
    dueDate: (due, _previous, { values: { receivedDate } }) =>
      due && receivedDate && daysBetween(receivedDate, due) <= 0 ? { dueDate: receivedDate } : undefined,
  }
  for (const { days, date } of discounts) {
    effects[days] = (count, _previous, { values }) => {
      if (count < 0) return { [days]: 0 }
      const reference = referenceOf(values)
      return reference && typeof count === 'number' ? { [date]: addDays(reference, count) } : undefined
    }
    effects[date] = (last, _previous, { values }) => {
      const reference = referenceOf(values)
      if (!reference) return undefined
      if (!last) return { [days]: null }
      const count = daysBetween(reference, last)
      return count < 0 ? { [days]: 0, [date]: reference } : { [days]: count }
    }
  }
  const moveDiscounts =
    (field: ReferenceField) => (reference: string | null, _previous: unknown, change: { values: FormValues }) =>
      reference && field === referenceField()
        ? Object.fromEntries(
            discounts.flatMap(({ days, date }) => {
              const count = change.values[days]
              return typeof count === 'number' && change.values[date] ? [[date, addDays(reference, count)]] : []
            }),
          )
        : undefined
  return { ...effects, date: moveDiscounts('date'), receivedDate: moveDiscounts('receivedDate') }
}
