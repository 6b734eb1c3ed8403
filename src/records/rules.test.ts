import { DateTime } from 'luxon'
import { expect, test } from 'vitest'
import { writeMoment } from '../i18n/dates.ts'
import { NIL_UUID } from '../lib/text.ts'
import { effectsOfChange } from '../masks/record/fieldEffects.ts'
import { defineForm } from '../masks/record/form.ts'
import { effectsOf, linkPartner } from '../masks/record/linkedRecords.ts'
import { consequencesOf, defineRecord, objectionTo, type RecordRules, rulesOnScreen } from '../masks/record/record.ts'
import type { FormValues } from '../masks/record/values.ts'
import { noteRecord, taskRecord } from './activities.ts'
import { appointmentRecord } from './appointment.ts'
import { checkListRecord } from './checkList.ts'
import { documentRecord } from './document.ts'
import { opportunityRecord } from './salesOpportunity.ts'
import { strictTicketRecord, ticketRecord } from './ticket.ts'
import { travelReceiptRecord } from './travelReceipt.ts'

/** The ways in which a record is changed. A screen names only the field that it shows. */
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
  for (const field of Object.keys(stored)) expect(screen.fields, 'what a rule needs is loaded').toHaveProperty(field)
  const values = { ...stored, ...change }
  return Object.fromEntries(effectsOfChange(effectsOf(screen), name, { values, before: stored, byUser: true, stored }))
}

const at = (day: number, hour = 9) => writeMoment(DateTime.local(2050, 5, day, hour))
const one = { id: 1 }
const firm = linkPartner({ __typename: 'Kunde', id: 3, mainContact: { id: 8 } })
const project = { id: 7, customer: { __typename: 'Kunde', id: 3 }, supplier: { __typename: 'Lieferant', id: 4 } }
const nobody = { businessPartner: null }

const cases: [what: string, RecordRules, change: FormValues, stored: FormValues, expected: FormValues][] = [
  [
    'a ticket of another company leaves its order and position',
    ticketRecord,
    { businessPartner: firm },
    { contract: one, position: one, contact: one },
    { businessPartnerId: 3, contactId: 8, bZObjMemberId: 0, positionId: 0 },
  ],
  [
    'a ticket has an order or a service contract',
    ticketRecord,
    { contract: { id: 5 } },
    { serviceContract: one },
    { bZObjMemberId: 5, serviceObjectId: 0 },
  ],
  [
    'a ticket leaves the step of the project before',
    ticketRecord,
    { project },
    { ...nobody, projectProcess: one },
    { projectId: 7, projectProcessId: 0, businessPartnerId: 3 },
  ],
  ['a task due before its start begins then', taskRecord, { endDate: at(3) }, { date: at(5) }, { date: at(3) }],
  ['a task that begins later is due later', taskRecord, { date: at(7) }, { endDate: at(5) }, { endDate: at(7) }],
  [
    'a title names the topic after the bar',
    noteRecord,
    { topicMarkList: [{ id: 2, name: '4 Auftrag' }] },
    { title: 'Angebot nachfassen | Angebot', topicMarkList: [{ id: 1, name: '3 Angebot' }] },
    { title: 'Angebot nachfassen | Auftrag' },
  ],
  [
    'an appointment with another company leaves its order',
    appointmentRecord,
    { businessPartner: firm },
    { contract: one, deliveryNote: null },
    { contractId: 0 },
  ],
  [
    'the reminder follows an appointment',
    appointmentRecord,
    { startDate: at(6) },
    { startDate: at(5), remind: true, remindDate: writeMoment(DateTime.local(2050, 5, 5, 8, 45)) },
    { remindDate: writeMoment(DateTime.local(2050, 5, 6, 8, 45)) },
  ],
  [
    'a reminder that somebody has set stays',
    appointmentRecord,
    { startDate: at(6) },
    { startDate: at(5), remind: true, remindDate: at(4) },
    {},
  ],
  [
    'an opportunity is for the customer of its project, never for the supplier',
    opportunityRecord,
    { project: { ...project, customer: null } },
    nobody,
    { projectId: 7 },
  ],
  [
    'an opportunity without a chance is lost',
    opportunityRecord,
    { probabilityPercent: 0 },
    { status: 'ACTIVE', ratingStatus: one },
    { status: 'LOST', ratingStatusId: NIL_UUID },
  ],
  ['an offer is not', opportunityRecord, { probabilityPercent: 0 }, { status: 'CONVERTED_TO_OFFER' }, {}],
  [
    'a document is for whom its project is',
    documentRecord,
    { project },
    nobody,
    { projectId: 7, businessPartnerId: 3 },
  ],
  ['a check list leaves its step', checkListRecord, { project }, { projectProcessId: 5 }, { projectProcessId: 0 }],
]

test.each(cases)('%s', (_, record, change, stored, expected) => {
  const before = { ...Object.fromEntries(Object.keys(change).map((name) => [name, null])), ...stored }
  for (const [road, run] of Object.entries(roads)) {
    const caused = run(record, change, before)
    expect(caused, road).toMatchObject(expected)
    if (!Object.keys(expected).length) expect(caused, road).toEqual({})
  }
})

test.each<[string, RecordRules, FormValues, FormValues, string | undefined]>([
  ['is not done without a solution', strictTicketRecord, { status1: 'ERLEDIGT' }, { solutionText: '' }, 'solutionText'],
  ['is done with one', strictTicketRecord, { status1: 'ERLEDIGT' }, { solutionText: 'Neu' }, undefined],
  ['is done where nobody asks', ticketRecord, { status1: 'ERLEDIGT' }, { solutionText: '' }, undefined],
  [
    'decides nothing before it was there',
    opportunityRecord,
    { decisionDate: at(1) },
    { name: 'A', dateCreated: at(3) },
    'decisionDate',
  ],
  ['keeps its name', opportunityRecord, { name: '' }, { name: 'A' }, 'name'],
  ['says what it was for', travelReceiptRecord, { description: '' }, { description: 'Taxi' }, 'description'],
])('a record %s', (_, record, change, stored, wrong) => {
  const values = { ...stored, ...change }
  const form = formOf(record, change)
  expect(!!form.check!(values, stored)[wrong as 'id'], 'form').toBe(!!wrong)
  expect(!!objectionTo(record, values, stored), 'preview and list').toBe(!!wrong)
  expect(objectionTo(record, values, values), 'what was wrong before may stay so').toBeUndefined()
})

test('a rule that reads what it does not load, or names what the record does not have, does not compile', () => {
  const linked = { id: null } as const
  const rules = [
    defineRecord({
      entity: 'ticket',
      effects: {
        // @ts-expect-error the position is loaded with it, the service contract is not
        contract: { with: { position: linked }, set: (_, __, { values }) => values.serviceContract && {} },
      },
    }),
    // @ts-expect-error a ticket has none
    defineRecord({ entity: 'ticket', effects: { deliveryNote: { with: {}, set: () => ({ position: null }) } } }),
    // @ts-expect-error nor can a rule set it
    defineRecord({ entity: 'ticket', effects: { contract: { with: {}, set: () => ({ deliveryNote: null }) } } }),
  ]
  expect(rules).toHaveLength(3)
})
