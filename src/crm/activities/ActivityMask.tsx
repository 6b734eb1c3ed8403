import { DateTime } from 'luxon'
import { useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { writeMoment } from '../../i18n/dates.ts'
import { topicRelation } from '../../masks/fields/topicMarks.ts'
import { maskOf } from '../../masks/maskOf.tsx'
import { defineForm, type FormDefinition } from '../../masks/record/form.ts'
import { callMemoRecord, noteRecord, taskRecord } from '../../records/activities.ts'
import { ActivityTab } from './ActivityTab.tsx'
import { activityFields, taskFields } from './activityFields.ts'

function useActivityDefaults() {
  const user = useUser()
  const [now] = useState(() => writeMoment(DateTime.now()))
  return { title: '', note: '', date: now, user: user && { id: user.benutzerCode, displayName: user.displayName } }
}

const common = {
  startsIn: 'title',
  attachments: 'attachmentList',
  subTitle: ({ title }) => title ?? '',
  relations: topicRelation,
  useDefaults: useActivityDefaults,
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: ActivityTab }, 'attachments', 'history'],
} satisfies Partial<FormDefinition<'task' | 'note' | 'callMemo'>>

const noteForm = defineForm({ ...common, entity: 'note', record: noteRecord, fields: activityFields })
const callMemoForm = defineForm({ ...common, entity: 'callMemo', record: callMemoRecord, fields: activityFields })
const taskForm = defineForm({
  ...common,
  entity: 'task',
  record: taskRecord,
  fields: taskFields,
  useDefaults: () => ({ ...useActivityDefaults(), status: 'OFFEN', priority: 1 }),
})

const forms = { task: taskForm, note: noteForm, callMemo: callMemoForm }

export const ActivityMask = maskOf(({ entity }) => forms[entity as keyof typeof forms])
