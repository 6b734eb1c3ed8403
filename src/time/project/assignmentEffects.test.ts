import { act, renderHook } from '@testing-library/react'
import { useForm } from 'react-hook-form'
import { expect, test } from 'vitest'
import { useFieldChangeEffects } from '../../masks/record/fieldEffects.ts'
import { effectsOf } from '../../masks/record/linkedRecords.ts'
import { assignmentEffects } from './assignmentEffects.ts'
import { projectTimeForm } from './projectTimeForm.ts'
import type { Assignment } from './settings/fieldSettings.ts'

const [anna, bert] = [{ id: 1 }, { id: 2 }]
const ofAnna = { id: 11, customer: anna }
const ofBert = { id: 12, customer: bert }
const internal = { id: 13, customer: null }
const partner = (data: object) => ({ businessPartnerType: 'KUNDE', data })

/** Chooses records one after another in a form that shows these fields. Returns the ids that are sent. */
function choose(shown: Assignment[], values: object, choices: [field: string, record: object | null][]) {
  const isShown = Object.fromEntries(shown.map((name) => [name, true])) as Record<Assignment, boolean>
  const rules = { ...projectTimeForm, effects: { ...projectTimeForm.effects, ...assignmentEffects(isShown) } }
  const { getValues, register } = renderHook(() => {
    const form = useForm({ defaultValues: values })
    useFieldChangeEffects(effectsOf(rules), form)
    return form
  }).result.current
  for (const [name, value] of choices)
    act(() => void register(name as never).onChange({ target: { name, value }, type: 'change' }))
  return getValues() as Record<string, { id: number } | null | undefined> & Record<string, number>
}

test.each<
  [what: string, shown: Assignment[], values: object, choices: Parameters<typeof choose>[2], customer?: object]
>([
  ['the project has one', ['project'], {}, [['project', ofAnna]], anna],
  [
    'another project follows',
    ['project'],
    {},
    [
      ['project', ofAnna],
      ['project', ofBert],
    ],
    bert,
  ],
  [
    'an internal project follows',
    ['project'],
    {},
    [
      ['project', ofAnna],
      ['project', internal],
    ],
  ],
  [
    'the project is cleared',
    ['project'],
    {},
    [
      ['project', ofAnna],
      ['project', null],
    ],
  ],
  ['the appointment had another, hidden one', ['project'], { customer: anna }, [['project', internal]]],
  ['the appointment had one, and only a comment changes', ['project'], { customer: anna }, [['comment', null]], anna],
  [
    'an internal project replaces the one that has filled in the customer',
    ['project', 'customer'],
    {},
    [
      ['project', ofAnna],
      ['project', internal],
    ],
  ],
  [
    'the user has chosen a customer for an internal project',
    ['project', 'customer'],
    {},
    [
      ['customer', anna],
      ['project', internal],
    ],
    anna,
  ],
  [
    'the user has corrected the customer of a project',
    ['project', 'customer'],
    {},
    [
      ['project', ofAnna],
      ['customer', bert],
      ['project', internal],
    ],
    bert,
  ],
  [
    'an order of the customer is booked on an internal project',
    ['project', 'customer', 'contract'],
    {},
    [
      ['contract', { id: 5, businessPartnerContactCombined: { businessPartner: partner(anna) }, project: null }],
      ['project', internal],
    ],
    anna,
  ],
  [
    'the project of a ticket is corrected to an internal one',
    ['project', 'ticket'],
    {},
    [
      ['ticket', { id: 7, businessPartner: partner(anna), project: ofAnna }],
      ['project', internal],
    ],
    anna,
  ],
  [
    'another order follows',
    ['project', 'contract'],
    {},
    [
      ['contract', { id: 5, businessPartnerContactCombined: { businessPartner: partner(anna) }, project: ofAnna }],
      ['contract', { id: 6, businessPartnerContactCombined: { businessPartner: partner(bert) }, project: internal }],
    ],
    bert,
  ],
  [
    'another ticket follows, whose order and project are hidden, too',
    ['ticket'],
    {},
    [
      ['ticket', { id: 7, businessPartner: partner(anna), project: ofAnna, contract: { id: 5 } }],
      ['ticket', { id: 8, businessPartner: null, project: null, contract: null }],
    ],
  ],
  [
    'a supplier has the ticket',
    ['project', 'ticket'],
    {},
    [['ticket', { id: 7, businessPartner: { businessPartnerType: 'LIEFERANT', data: bert }, project: ofAnna }]],
    anna,
  ],
  [
    'a stored entry gets a ticket, and its project was loaded without its customer',
    ['project', 'ticket'],
    { customer: anna, project: { id: 11 } },
    [['ticket', { id: 7, businessPartner: null }]],
    anna,
  ],
  [
    'the project of a stored entry is corrected',
    ['project', 'customer'],
    { customer: anna, project: ofAnna },
    [
      ['project', ofBert],
      ['project', internal],
    ],
  ],
  [
    'another customer than that of the project was stored',
    ['project', 'customer'],
    { customer: anna, project: internal },
    [['project', ofBert]],
    bert,
  ],
  [
    'the order of stored hours on an internal project is corrected',
    ['project', 'customer', 'contract'],
    { customer: anna, project: internal },
    [['contract', { id: 6, businessPartnerContactCombined: { businessPartner: partner(bert) }, project: null }]],
    bert,
  ],
  [
    'the project of a stored entry is corrected to an internal one',
    ['project', 'customer'],
    { customer: anna, project: ofAnna },
    [['project', internal]],
  ],
  [
    'a ticket without a customer follows',
    ['project', 'ticket'],
    {},
    [
      ['ticket', { id: 7, businessPartner: partner(anna), project: ofAnna }],
      ['ticket', { id: 8, businessPartner: null, project: null }],
    ],
  ],
  [
    'the project of a ticket is cleared',
    ['project', 'ticket'],
    {},
    [
      ['ticket', { id: 7, businessPartner: partner(anna), project: ofAnna }],
      ['project', null],
    ],
    anna,
  ],
])('the customer of an hour if %s', (_, shown, values, choices, customer) => {
  const { customer: held, businessPartnerId } = choose(shown, values, choices)
  expect(held ?? undefined).toEqual(customer)
  if (businessPartnerId !== undefined) expect(businessPartnerId).toBe(held?.id ?? 0)
})

test("another customer removes the previous one's project, order and ticket, but not an internal project", () => {
  const shown: Assignment[] = ['project', 'customer', 'contract', 'ticket']
  const businessPartner = partner(anna)
  const contract = { id: 5, businessPartnerContactCombined: { businessPartner } }
  const stored = { customer: anna, contract, ticket: { id: 7, businessPartner } }
  expect(choose(shown, { ...stored, project: ofAnna }, [['customer', bert]])).toMatchObject({
    customer: bert,
    project: null,
    contract: null,
    ticket: null,
  })
  expect(choose(shown, { customer: anna, project: internal }, [['customer', bert]])).toMatchObject({
    customer: bert,
    project: internal,
  })
})

test("a project removes another customer's order and ticket, but not those of its own customer", () => {
  const businessPartner = partner(anna)
  const contract = { id: 5, businessPartnerContactCombined: { businessPartner } }
  const after = (project: object) =>
    choose(['project', 'customer', 'contract', 'ticket'], {}, [
      ['contract', contract],
      ['ticket', { id: 7, number: 1500, businessPartner }],
      ['project', project],
    ])
  expect(after(ofBert)).toMatchObject({ customer: bert, contract: null, ticket: null, ticketNumber: 0 })
  expect(after(ofAnna)).toMatchObject({ customer: anna, contract: { id: 5 }, ticket: { id: 7 } })
})

test("an order or ticket replaces another customer's project, order and ticket", () => {
  const shown: Assignment[] = ['project', 'customer', 'contract', 'ticket']
  const orderOf = (id: number, customer: object, project: object | null) =>
    ['contract', { id, businessPartnerContactCombined: { businessPartner: partner(customer) }, project }] as const
  const ticketOf = (id: number, customer: object, project: object | null) =>
    ['ticket', { id, number: id, businessPartner: partner(customer), project }] as const
  expect(choose(shown, {}, [[...orderOf(5, anna, ofAnna)], [...orderOf(6, bert, null)]])).toMatchObject({
    customer: bert,
    project: null,
    contract: { id: 6 },
  })
  expect(choose(shown, {}, [[...ticketOf(7, anna, ofAnna)], [...orderOf(6, bert, null)]])).toMatchObject({
    customer: bert,
    project: null,
    contract: { id: 6 },
    ticket: null,
    ticketNumber: 0,
  })
  expect(choose(shown, {}, [[...orderOf(5, anna, ofAnna)], [...ticketOf(8, bert, null)]])).toMatchObject({
    customer: bert,
    project: null,
    contract: null,
    ticket: { id: 8 },
  })
  const stored = {
    customer: anna,
    project: ofAnna,
    contract: orderOf(5, anna, null)[1],
    ticket: ticketOf(7, anna, null)[1],
  }
  expect(choose(shown, stored, [[...ticketOf(8, bert, ofBert)]])).toMatchObject({
    customer: bert,
    project: ofBert,
    contract: null,
    ticket: { id: 8 },
  })
})

test.each<[what: string, choices: Parameters<typeof choose>[2], project: object | null, contract: object | null]>([
  [
    'a ticket with neither follows one with both',
    [
      ['ticket', { id: 7, project: ofAnna, contract: { id: 5, project: ofAnna } }],
      ['ticket', { id: 8, project: null, contract: null }],
    ],
    null,
    null,
  ],
  [
    'an order without a project follows one with a project',
    [
      ['contract', { id: 5, project: ofAnna }],
      ['contract', { id: 6, project: null }],
    ],
    null,
    { id: 6 },
  ],
  [
    'a ticket with neither is added to an order',
    [
      ['contract', { id: 5, project: ofAnna }],
      ['ticket', { id: 8, project: null, contract: null }],
    ],
    ofAnna,
    { id: 5 },
  ],
  [
    'a ticket of another project follows',
    [
      ['ticket', { id: 7, project: ofAnna, contract: { id: 5, project: ofAnna } }],
      ['ticket', { id: 8, project: { ...ofAnna, id: 14 }, contract: null }],
    ],
    { id: 14 },
    null,
  ],
  [
    'an order of another customer is chosen, and then their project',
    [
      ['project', ofAnna],
      ['contract', { id: 6, businessPartnerContactCombined: { businessPartner: partner(bert) }, project: null }],
      ['project', ofBert],
    ],
    ofBert,
    { id: 6 },
  ],
  [
    'the project of an order is corrected',
    [
      ['contract', { id: 5, project: ofAnna }],
      ['project', { ...ofAnna, id: 14 }],
    ],
    { id: 14 },
    null,
  ],
  [
    'the project of a ticket is corrected, and then an order is chosen',
    [
      ['ticket', { id: 7, project: ofAnna, contract: null }],
      ['project', { ...ofAnna, id: 14 }],
      ['contract', { id: 6, project: null }],
    ],
    { id: 14 },
    { id: 6 },
  ],
])('the shown project and order of an hour if %s', (_, choices, project, contract) => {
  const shown: Assignment[] = ['project', 'customer', 'contract', 'ticket']
  const expected = {
    project: project && expect.objectContaining(project),
    contract: contract && expect.objectContaining(contract),
  }
  expect(choose(shown, {}, choices)).toMatchObject(expected)
  // The same choices, the last one after the entry was opened again.
  expect(choose(shown, choose(shown, {}, choices.slice(0, -1)), choices.slice(-1))).toMatchObject(expected)
})

test('a ticket without project and order leaves none of the previous one in hidden fields', () => {
  const { project, contract } = choose(['ticket'], {}, [
    ['ticket', { id: 7, project: ofAnna, contract: { id: 5 } }],
    ['ticket', { id: 8, project: null, contract: null }],
  ])
  expect([project, contract]).toEqual([null, null])
})

test.each([
  ['of the same project keeps the process', { project: { id: 7, name: 'Halle 4' } }, [7, 5]],
  ['with its own process sets that', { project: { id: 7 }, projectProcess: { id: 6 } }, [7, 6]],
  ['of another project clears the process', { project: { id: 8 } }, [8, 0]],
])('choosing an order %s', (_, order, expected) => {
  const {
    projectId = 7,
    projectProcessId = 5,
    bZObjMemberId,
  } = choose(['project', 'contract'], { project: { id: 7 }, projectProcess: { id: 5 }, contract: null }, [
    ['contract', { id: 3, ...order }],
  ])
  expect([projectId, projectProcessId]).toEqual(expected)
  expect(bZObjMemberId).toBe(3)
})

test('another order clears the position of the previous one, and the same order keeps it', () => {
  const shown: Assignment[] = ['contract', 'position']
  const [order, position] = [{ id: 5, project: null }, { id: 2 }]
  const choices: Parameters<typeof choose>[2] = [
    ['contract', order],
    ['position', position],
  ]
  expect(choose(shown, {}, [...choices, ['contract', { ...order, note: 'Halle 4' }]])).toMatchObject({ position })
  expect(choose(shown, {}, [...choices, ['contract', { id: 6, project: null }]])).toMatchObject({ position: null })
})

test('hours for a ticket whose field is hidden stay with it when their project is chosen', () => {
  const stored = { customer: anna, ticket: { id: 7, number: 1500 }, ticketNumber: 1500 }
  expect(choose(['project'], stored, [['project', ofAnna]])).toMatchObject({ customer: anna, ticketNumber: 1500 })
  const ticket = { id: 7, number: 1500, businessPartner: partner(anna) }
  expect(choose(['project'], { ...stored, ticket }, [['project', ofBert]])).toMatchObject({
    customer: bert,
    ticketNumber: 0,
  })
})
