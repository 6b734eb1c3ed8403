import { DateTime } from 'luxon'
import { useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { writeMoment } from '../../i18n/dates.ts'
import { topicInTitle, topicRelation } from '../../masks/fields/topicMarks.ts'
import { formScreen } from '../../masks/formScreen.tsx'
import { defineForm, type FormDefinition } from '../../masks/record/form.ts'
import { ActivityTab } from './ActivityTab.tsx'
import { activityFields, taskFields } from './activityFields.ts'

function useActivityDefaults() {
  const user = useUser()
  const [now] = useState(() => writeMoment(DateTime.now()))
  return { title: '', note: '', date: now, user: user && { id: user.benutzerCode, displayName: user.displayName } }
}

const common = {
  attachments: 'attachmentList',
  subTitle: ({ title }) => title ?? '',
  idLinks: { user: { to: 'userId', empty: 0 } },
  effects: { topicMarkList: topicInTitle },
  relations: topicRelation,
  useDefaults: useActivityDefaults,
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: ActivityTab }, 'attachments', 'history'],
} satisfies Partial<FormDefinition<'task' | 'note' | 'callMemo'>>

const noteForm = defineForm({ ...common, entity: 'note', fields: activityFields })
const callMemoForm = defineForm({ ...common, entity: 'callMemo', fields: activityFields })

const isBefore = (one: string, other: string) => DateTime.fromISO(one) < DateTime.fromISO(other)

const taskForm = defineForm({
  ...common,
  entity: 'task',
  fields: taskFields,
  useDefaults: () => ({ ...useActivityDefaults(), status: 'OFFEN', priority: 1 }),
  effects: {
    ...common.effects,
    // A start in the future moves an earlier due date. A start in the past does not.
    date: (start, _previous, { values: { endDate } }) =>
      start && !isBefore(start, DateTime.now().toISO()) && (!endDate || isBefore(endDate, start))
        ? { endDate: start }
        : undefined,
    endDate: (due, _previous, { values: { date } }) => (due && date && isBefore(due, date) ? { date: due } : undefined),
  },
})

const forms = { task: taskForm, note: noteForm, callMemo: callMemoForm }

export const ActivityMask = formScreen(({ entity }) => forms[entity as keyof typeof forms])
