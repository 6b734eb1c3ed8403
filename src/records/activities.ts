import { DateTime } from 'luxon'
import { dayOf } from '../i18n/dates.ts'
import { topicInTitle } from '../masks/fields/topicMarks.ts'
import { partnerWithContact, projectWithStep } from '../masks/record/linkedRecords.ts'
import { defineRecord } from '../masks/record/record.ts'

const common = {
  together: { ...partnerWithContact, ...projectWithStep },
  idLinks: { user: { to: 'userId', empty: 0 } },
} as const
const topicMarkList = { with: { title: null }, set: topicInTitle } as const

const isBefore = (one: string, other: string) => DateTime.fromISO(one) < DateTime.fromISO(other)
const isFromToday = (date: string | null) => (dayOf(date) ?? '') >= DateTime.now().toISODate()

export const noteRecord = defineRecord({ ...common, entity: 'note', effects: { topicMarkList } })
export const callMemoRecord = defineRecord({ ...common, entity: 'callMemo', effects: { topicMarkList } })
export const taskRecord = defineRecord({
  ...common,
  entity: 'task',
  effects: {
    topicMarkList,
    // A new start also sets a missing or earlier due date, unless the start is in the past.
    date: {
      with: { endDate: null },
      set: (start, _previous, { values: { endDate: due } }) => ({
        endDate: isFromToday(start) && (!due || isBefore(due, start)) ? start : due,
      }),
    },
    endDate: {
      with: { date: null },
      set: (due, _previous, { values: { date } }) =>
        due && date ? { date: isBefore(due, date) ? due : date } : undefined,
    },
  },
})
