import { act, renderHook } from '@testing-library/react'
import { DateTime } from 'luxon'
import { useForm } from 'react-hook-form'
import { expect, test } from 'vitest'
import { writeMoment } from '../i18n/dates.ts'
import { NIL_UUID } from '../lib/text.ts'
import { effectsOfChange, useFieldChangeEffects } from '../masks/record/fieldEffects.ts'
import { defineForm } from '../masks/record/form.ts'
import { effectsOf, linkPartner } from '../masks/record/linkedRecords.ts'
import {
  consequencesOf,
  defineRecord,
  objectionTo,
  type RecordRules,
  refusedChanges,
  rulesOnScreen,
} from '../masks/record/record.ts'
import { changesOf, type FormValues } from '../masks/record/values.ts'
import { contestedChanges, merge } from '../masks/saving/versions.ts'
import { noteRecord, taskRecord } from './activities.ts'
import { appointmentRecord } from './appointment.ts'
import { checkListRecord } from './checkList.ts'
import { documentRecord, letterRecord } from './document.ts'
import { opportunityRecord } from './salesOpportunity.ts'
import { strictTicketRecord, ticketRecord } from './ticket.ts'
import { travelReceiptRecord } from './travelReceipt.ts'

/** The screens that edit a record. Each one names only the changed field; the rules add the others. */
const roads: Record<string, (record: RecordRules, change: FormValues, stored: FormValues) => FormValues> = {
  form: (record, change, stored) => changed(formOf(record, change), change, stored),
  preview: (record, change, stored) => changed(rulesOnScreen(shown(change), record), change, stored),
  'several at once': consequencesOf,
}
const shown = (change: FormValues) => Object.fromEntries(Object.keys(change).map((name) => [name, null]))

const formOf = (record: RecordRules, change: FormValues) =>
  defineForm({ entity: record.entity, record, fields: shown(change) as object, tabs: [] })

function changed(screen: Parameters<typeof effectsOf>[0], change: FormValues, stored: FormValues) {
  const [name = ''] = Object.keys(change)
  for (const field of Object.keys(stored))
    expect(screen.fields, 'the fields of the rules are loaded').toHaveProperty(field)
  const values = { ...stored, ...change }
  return Object.fromEntries(effectsOfChange(effectsOf(screen), name, { values, before: stored }))
}

const at = (day: number, hour = 9) => writeMoment(DateTime.local(2050, 5, day, hour))
const wholeDay = (first: number, last: number) => ({
  startDate: at(first, 0),
  endDate: writeMoment(DateTime.local(2050, 5, last).endOf('day')),
})
const one = { id: 1 }
const firm = linkPartner({ __typename: 'Kunde', id: 3, mainContact: { id: 8 } })
const project = { id: 7, customer: { __typename: 'Kunde', id: 3 }, supplier: { __typename: 'Lieferant', id: 4 } }
const nobody = { businessPartner: null }
const negotiation = { id: '00000000-0000-4000-a004-000000000003', name: 'Verhandlung', ratingValue: 75 }

const cases: [what: string, RecordRules, change: FormValues, stored: FormValues, expected: FormValues][] = [
  [
    'another company clears the order and position of a ticket',
    ticketRecord,
    { businessPartner: firm },
    { contract: one, position: one, contact: one },
    { businessPartnerId: 3, contactId: 8, bZObjMemberId: 0, positionId: 0 },
  ],
  [
    'an order replaces the service contract of a ticket',
    ticketRecord,
    { contract: { id: 5 } },
    { serviceContract: one },
    { bZObjMemberId: 5, serviceObjectId: 0 },
  ],
  [
    'another project clears the process of a ticket and fills in the company',
    ticketRecord,
    { project },
    { ...nobody, projectProcess: one },
    { projectId: 7, projectProcessId: 0, businessPartnerId: 3 },
  ],
  [
    'a letter stays with its company when it gets another project',
    letterRecord,
    { project: { id: 9, customer: { __typename: 'Kunde', id: 5 } } },
    { project, businessPartner: firm },
    { projectId: 9, businessPartner: firm },
  ],
  ['an earlier due date moves the start of a task', taskRecord, { endDate: at(3) }, { date: at(5) }, { date: at(3) }],
  [
    'a start later than the due date moves it, even to today',
    taskRecord,
    { date: writeMoment(DateTime.now().startOf('day')) },
    { endDate: writeMoment(DateTime.now().minus({ days: 4 })) },
    { endDate: writeMoment(DateTime.now().startOf('day')) },
  ],
  ['a later start moves the due date of a task', taskRecord, { date: at(7) }, { endDate: at(5) }, { endDate: at(7) }],
  [
    'another topic replaces only the mark after the bar in the title',
    noteRecord,
    { topicMarkList: [{ id: 2, name: '4 Auftrag' }] },
    { title: 'Angebot nachfassen | Angebot', topicMarkList: [{ id: 1, name: '3 Angebot' }] },
    { title: 'Angebot nachfassen | Auftrag' },
  ],
  [
    'another company clears the order of an appointment',
    appointmentRecord,
    { businessPartner: firm },
    { contract: one, deliveryNote: null },
    { contractId: 0 },
  ],
  [
    'a new start moves the default reminder',
    appointmentRecord,
    { startDate: at(6) },
    { startDate: at(5), remind: true, remindDate: writeMoment(DateTime.local(2050, 5, 5, 8, 45)) },
    { remindDate: writeMoment(DateTime.local(2050, 5, 6, 8, 45)) },
  ],
  [
    'a reminder that the user has set keeps its distance to the start',
    appointmentRecord,
    { startDate: at(12, 14) },
    { startDate: at(19, 10), remind: true, remindDate: at(19, 8) },
    { remindDate: at(12, 12) },
  ],
  [
    'a reminder on the day before keeps its time of day',
    appointmentRecord,
    { startDate: at(19, 22) },
    { startDate: at(19, 13), remind: true, remindDate: at(18, 16) },
    {},
  ],
  [
    'a whole day that gets times begins with the work day',
    appointmentRecord,
    { isWholeDay: false },
    { ...wholeDay(5, 5), isWholeDay: true, remind: true, remindDate: at(4, 13) },
    { startDate: at(5, 8), endDate: at(5, 9), remindDate: writeMoment(DateTime.local(2050, 5, 5, 7, 45)) },
  ],
  [
    'several whole days that get times last until the evening, and a reminder that the user has set stays',
    appointmentRecord,
    { isWholeDay: false },
    { ...wholeDay(5, 7), isWholeDay: true, remind: true, remindDate: at(4, 18) },
    { startDate: at(5, 8), endDate: at(7, 17), remindDate: at(4, 18) },
  ],
  [
    'times from before the whole day stay',
    appointmentRecord,
    { isWholeDay: false },
    { startDate: at(5, 10), endDate: at(5, 11), isWholeDay: true },
    {},
  ],
  [
    'a project never fills in its supplier in an opportunity',
    opportunityRecord,
    { project: { ...project, customer: null } },
    nobody,
    { projectId: 7 },
  ],
  [
    'an opportunity with a probability of 0 is lost',
    opportunityRecord,
    { probabilityPercent: 0 },
    { status: 'ACTIVE', ratingStatus: one },
    { status: 'LOST', ratingStatusId: NIL_UUID },
  ],
  [
    'another probability removes the rating of an opportunity',
    opportunityRecord,
    { probabilityPercent: 65 },
    { probabilityPercent: 75, status: 'ACTIVE', ratingStatus: negotiation, ratingStatusId: negotiation.id },
    { status: 'ACTIVE', ratingStatus: null, ratingStatusId: NIL_UUID },
  ],
  [
    'an opportunity that became an offer keeps its status at 0',
    opportunityRecord,
    { probabilityPercent: 0 },
    { status: 'CONVERTED_TO_OFFER' },
    {},
  ],
  [
    'a project fills in the company of a document',
    documentRecord,
    { project },
    nobody,
    { projectId: 7, businessPartnerId: 3 },
  ],
  [
    'another project clears the process of a check list',
    checkListRecord,
    { project },
    { projectProcessId: 5 },
    { projectProcessId: 0 },
  ],
]

test.each(cases)('%s', (_, record, change, stored, expected) => {
  const before = { ...Object.fromEntries(Object.keys(change).map((name) => [name, null])), ...stored }
  for (const [road, run] of Object.entries(roads)) {
    const caused = run(record, change, before)
    expect({ ...before, ...caused }, road).toMatchObject(expected)
    if (!Object.keys(expected).length) expect(caused, road).toEqual({})
  }
})

test.each<[string, RecordRules, opened: FormValues, steps: FormValues[], expected: FormValues]>([
  ['the start of a task', taskRecord, { date: at(20) }, [{ endDate: at(5) }, { endDate: at(27) }], { date: at(20) }],
  [
    'the start of a task, after two errors',
    taskRecord,
    { date: at(20) },
    [{ endDate: at(5) }, { endDate: at(4) }, { endDate: at(27) }],
    { date: at(20) },
  ],
  [
    'the due date of a task',
    taskRecord,
    { date: at(2), endDate: at(20) },
    [{ date: at(28) }, { date: at(5) }],
    { date: at(5), endDate: at(20) },
  ],
  [
    'not the start of a task if the user has typed another one',
    taskRecord,
    { date: at(20) },
    [{ endDate: at(5) }, { date: at(4) }, { endDate: at(27) }],
    { date: at(4) },
  ],
  [
    'the distance of a reminder, after a start in the night',
    appointmentRecord,
    { startDate: at(5, 10), remind: true, remindDate: at(5, 8) },
    [{ startDate: at(5, 1) }, { startDate: at(5, 14) }],
    { remindDate: at(5, 12) },
  ],
])('a corrected date gives back what it has moved: %s', async (_, record, opened, steps, expected) => {
  const form = renderHook(() => {
    const form = useForm<FormValues>({ defaultValues: opened })
    const fields = shown(Object.assign({}, opened, ...steps))
    useFieldChangeEffects(effectsOf(rulesOnScreen(fields, record)), form)
    return form
  }).result.current
  for (const [name, value] of steps.flatMap((step) => Object.entries(step)))
    await act(() => form.register(name).onChange({ type: 'change', target: { name, value } }))
  expect(form.getValues()).toMatchObject(expected)
})

test.each<[string, RecordRules, FormValues, FormValues, string | undefined]>([
  [
    'refuses to close a ticket without a solution',
    strictTicketRecord,
    { status1: 'ERLEDIGT' },
    { solutionText: '' },
    'solutionText',
  ],
  ['closes a ticket with a solution', strictTicketRecord, { status1: 'ERLEDIGT' }, { solutionText: 'Neu' }, undefined],
  [
    'closes a ticket without a solution if the company does not require one',
    ticketRecord,
    { status1: 'ERLEDIGT' },
    { solutionText: '' },
    undefined,
  ],
  [
    'refuses a decision before the creation',
    opportunityRecord,
    { decisionDate: at(1) },
    { name: 'A', dateCreated: at(3) },
    'decisionDate',
  ],
  ['refuses an opportunity without a name', opportunityRecord, { name: '' }, { name: 'A' }, 'name'],
  [
    'refuses a receipt without a description',
    travelReceiptRecord,
    { description: '' },
    { description: 'Taxi' },
    'description',
  ],
  [
    'refuses to rename a receipt of a closed report',
    travelReceiptRecord,
    { description: 'Bus' },
    { description: 'Taxi', travelExpenses: { closedByuserid: 1 } },
    'travelExpenses',
  ],
])('%s', (_, record, change, stored, wrong) => {
  const values = { ...stored, ...change }
  const form = formOf(record, change)
  expect(!!form.check!(values, stored)[wrong as 'id'], 'form').toBe(!!wrong)
  expect(!!objectionTo(record, values, stored), 'preview and list').toBe(!!wrong)
  expect(objectionTo(record, values, values), 'stored errors do not count').toBeUndefined()
})

test.each<[string, RecordRules, stored: FormValues, mine: FormValues, theirs: FormValues, refused: string[]]>([
  [
    'a start and the due date that it has moved',
    taskRecord,
    { date: at(2), endDate: at(5) },
    { date: at(10), endDate: at(10) },
    { endDate: at(7) },
    ['date', 'endDate'],
  ],
  [
    'a start and a due date that was late enough',
    taskRecord,
    { date: at(2), endDate: at(5) },
    { date: at(4) },
    { endDate: at(3) },
    ['date', 'endDate'],
  ],
  [
    'the probability, the status and the rating of an opportunity',
    opportunityRecord,
    { probabilityPercent: 75, status: 'ACTIVE', ratingStatus: negotiation, ratingStatusId: negotiation.id },
    { probabilityPercent: 0, status: 'LOST', ratingStatus: null, ratingStatusId: NIL_UUID },
    { status: 'CONVERTED_TO_OFFER' },
    ['probabilityPercent', 'ratingStatus', 'ratingStatusId', 'status'],
  ],
  [
    'not a title and another topic',
    noteRecord,
    { title: 'Alt', topicMarkList: [] },
    { title: 'Neu' },
    { topicMarkList: [{ id: 1, name: '3 Angebot' }] },
    [],
  ],
])('a change by a colleague concerns %s', (_, record, stored, mine, theirs, refused) => {
  const ties = { effects: effectsOf(rulesOnScreen(shown(stored), record)) }
  const { values, base } = merge({ ...stored, ...mine }, theirs, { stored, known: {} }, ties)
  const contested = contestedChanges(base, changesOf(values, base.stored), ties)
  expect(Object.keys(contested).toSorted()).toEqual(refused)
})

test('an objection only names the changes that cause it and what they have set', () => {
  const done = { title: 'Neu', status1: 'ERLEDIGT' }
  expect(refusedChanges(strictTicketRecord, done, { title: 'Alt', solutionText: '' })).toEqual(['status1'])
  const kind = { description: 'Taxi', receiptKind: null, receiptKindId: 0 }
  expect(refusedChanges(travelReceiptRecord, kind, { description: 'Bus', receiptKind: one })).toContain('receiptKind')
  const alone = { title: 'Neu', appointmentAttendeeList: [], exchangeMeeting: false }
  const stored = { title: 'Alt', appointmentAttendeeList: [{ userId: 1 }, { userId: 2 }], exchangeMeeting: true }
  expect(refusedChanges(appointmentRecord, alone, stored)).toEqual(['appointmentAttendeeList', 'exchangeMeeting'])
})

test('rules that read fields they do not load, or unknown fields, do not compile', () => {
  const linked = { id: null } as const
  const rules = [
    defineRecord({
      entity: 'ticket',
      effects: {
        // @ts-expect-error only the position is loaded with the order
        contract: { with: { position: linked }, set: (_, __, { values }) => values.serviceContract && {} },
      },
    }),
    // @ts-expect-error tickets have no delivery note
    defineRecord({ entity: 'ticket', effects: { deliveryNote: { with: {}, set: () => ({ position: null }) } } }),
    // @ts-expect-error rules cannot set unknown fields either
    defineRecord({ entity: 'ticket', effects: { contract: { with: {}, set: () => ({ deliveryNote: null }) } } }),
  ]
  expect(rules).toHaveLength(3)
})
