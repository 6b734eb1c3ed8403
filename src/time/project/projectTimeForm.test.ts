import { act, renderHook } from '@testing-library/react'
import { useForm } from 'react-hook-form'
import { expect, test } from 'vitest'
import { useFieldChangeEffects } from '../../masks/record/fieldEffects.ts'
import { effectsOf } from '../../masks/record/linkedRecords.ts'
import { projectTimeForm, wrongFields } from './projectTimeForm.ts'

const entry = { timeTrackingKind: 'ANZAHL', amount: 4, project: { id: 1 } }
const step = {
  planningAmount: 2,
  timeTrackings: [
    { id: 1, amount: 8 },
    { id: 2, amount: 4 },
  ],
}

test.each([
  ['is complete', entry, []],
  ['has no person', { ...entry, users: [] }, ['users']],
  ['has no time', { ...entry, amount: 0 }, ['amount']],
  ['fills a whole day', { ...entry, amount: 24 }, []],
  ['is longer than a day', { ...entry, amount: 90 }, ['amount']],
  ['is for a closed project', { ...entry, project: { projectStatus: { closedStatus: -1 } } }, ['project']],
  ['is for a project without own work', { ...entry, project: { lockInhouseServices: 1 } }, ['project']],
  ['exceeds the budget of its process', { ...entry, projectProcess: step }, ['projectProcess']],
  ['stays within the budget of its process', { ...entry, amount: 3, projectProcess: step }, []],
  ['is already counted in its process', { ...entry, id: 2, projectProcess: step }, []],
  ['may exceed the budget of its process', { ...entry, projectProcess: { ...step, overBookingPossible: true } }, []],
  [
    'books the hours between its times, regardless of its amount',
    {
      timeTrackingKind: 'VON_BIS',
      amount: 0,
      startDateTime: '2026-03-12T08:00',
      endDateTime: '2026-03-12T12:00',
      projectProcess: step,
    },
    ['projectProcess'],
  ],
  ['lacks its times', { timeTrackingKind: 'VON_BIS' }, ['startDateTime', 'endDateTime']],
  [
    'has a break that is longer than its work',
    { timeTrackingKind: 'VON_BIS', startDateTime: '2026-03-12T08:00', endDateTime: '2026-03-12T09:00', pause: 90 },
    ['pause'],
  ],
  [
    'ends when it starts',
    { timeTrackingKind: 'VON_BIS', startDateTime: '2026-03-12T02:00', endDateTime: '2026-03-12T02:00', pause: 0 },
    ['endDateTime'],
  ],
])('validates an entry that %s', (_, values, wrong) => expect(Object.keys(wrongFields(values))).toEqual(wrong))

test.each([
  ['removes the times of an amount', 'ANZAHL', { startDateTime: null, endDateTime: null }],
  ['keeps the times of a stopwatch', 'STOPUHR', {}],
])('%s', (_, timeTrackingKind, times) => {
  const values = { id: 7, timeTrackingKind, date: '2026-03-12', amount: 1, startDateTime: '2026-03-12T08:00' }
  const change = { values, stored: values, mask: { isCreateMode: false } as never }
  expect(projectTimeForm.input!({ id: 7, comment: 'neu' }, change)).toEqual({
    id: 7,
    comment: 'neu',
    date: '2026-03-12',
    amount: 1,
    ...times,
  })
})

test.each([
  ['of the same project keeps the process', { project: { id: 7, name: 'Halle 4' } }, [7, 5]],
  ['with its own process sets that', { project: { id: 7 }, projectProcess: { id: 6 } }, [7, 6]],
  ['of another project clears the process', { project: { id: 8 } }, [8, 0]],
])('choosing an order %s', (_, order, expected) => {
  const { getValues, register } = renderHook(() => {
    const form = useForm({ defaultValues: { project: { id: 7 }, projectProcess: { id: 5 }, contract: null } as object })
    useFieldChangeEffects(effectsOf(projectTimeForm), form)
    return form
  }).result.current
  const field = register('contract' as never)
  act(() => void field.onChange({ target: { name: field.name, value: { id: 3, ...order } }, type: 'change' }))
  const { projectId = 7, projectProcessId = 5, bZObjMemberId } = getValues() as Record<string, number>
  expect([projectId, projectProcessId]).toEqual(expected)
  expect(bZObjMemberId).toBe(3)
})
