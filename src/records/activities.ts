import { DateTime } from 'luxon'
import { topicInTitle } from '../masks/fields/topicMarks.ts'
import { partnerWithContact, projectWithStep } from '../masks/record/linkedRecords.ts'
import { defineRecord, required } from '../masks/record/record.ts'

const common = {
  together: { ...partnerWithContact, ...projectWithStep },
  idLinks: { user: { to: 'userId', empty: 0 } },
} as const
const checks = { title: required('title') } as const
const topicMarkList = { with: { title: null }, set: topicInTitle } as const

const isBefore = (one: string, other: string) => DateTime.fromISO(one) < DateTime.fromISO(other)

export const noteRecord = defineRecord({ ...common, entity: 'note', effects: { topicMarkList }, checks })
export const callMemoRecord = defineRecord({ ...common, entity: 'callMemo', effects: { topicMarkList }, checks })
export const taskRecord = defineRecord({
  ...common,
  entity: 'task',
  checks,
  effects: {
    topicMarkList,
    // A start from today on moves an earlier due date. A start in the past does not.
    date: {
      with: { endDate: null },
      set: (start, _previous, { values: { endDate } }) =>
        start && !isBefore(start, DateTime.now().startOf('day').toISO()) && (!endDate || isBefore(endDate, start))
          ? { endDate: start }
          : undefined,
    },
    endDate: {
      with: { date: null },
      set: (due, _previous, { values: { date } }) => (due && date && isBefore(due, date) ? { date: due } : undefined),
    },
  },
})
