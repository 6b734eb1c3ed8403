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
  ['is for nobody', { ...entry, users: [] }, ['users']],
  ['has no time', { ...entry, amount: 0 }, ['amount']],
  ['is for a closed project', { ...entry, project: { projectStatus: { closedStatus: -1 } } }, ['project']],
  ['is for a project without own work', { ...entry, project: { lockInhouseServices: 1 } }, ['project']],
  ['uses up its step', { ...entry, projectProcess: step }, ['projectProcess']],
  ['leaves something of its step', { ...entry, amount: 3, projectProcess: step }, []],
  ['counts for its step itself', { ...entry, id: 2, projectProcess: step }, []],
  ['may use up its step', { ...entry, projectProcess: { ...step, overBookingPossible: true } }, []],
  [
    'books the hours of its times, whatever its amount was',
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
])('an entry that %s', (_, values, wrong) => expect(Object.keys(wrongFields(values))).toEqual(wrong))

test.each([
  ['an amount has no times', 'ANZAHL', { startDateTime: null, endDateTime: null }],
  ['a stopwatch keeps those that it has measured', 'STOPUHR', {}],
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
  ['of the project leaves the chosen step', { project: { id: 7, name: 'Halle 4' } }, [7, 5]],
  ['with a step of its own names that', { project: { id: 7 }, projectProcess: { id: 6 } }, [7, 6]],
  ['of another project takes the step away', { project: { id: 8 } }, [8, 0]],
])('an order %s', (_, order, expected) => {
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
