import { act, renderHook } from '@testing-library/react'
import { useForm } from 'react-hook-form'
import { expect, test } from 'vitest'
import { effectsOfChange, useFieldChangeEffects } from '../../masks/record/fieldEffects.ts'
import { effectsOf } from '../../masks/record/linkedRecords.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { projectTimeForm, wrongFields } from './projectTimeForm.ts'

const entry = { timeTrackingKind: 'ANZAHL', amount: 4, project: { id: 1 } }
const closed = { id: 3, projectStatus: { closedStatus: -1 } }
const step = {
  id: 5,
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
  ['is for a closed project', { ...entry, project: closed }, ['project']],
  ['is for a project without own work', { ...entry, project: { id: 4, lockInhouseServices: 1 } }, ['project']],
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
    'lasts a whole night',
    { timeTrackingKind: 'VON_BIS', startDateTime: '2026-03-12T22:00', endDateTime: '2026-03-12T06:00', pause: 30 },
    ['endDateTime'],
  ],
  [
    'ends when it starts',
    { timeTrackingKind: 'VON_BIS', startDateTime: '2026-03-12T02:00', endDateTime: '2026-03-12T02:00', pause: 0 },
    ['endDateTime'],
  ],
])('validates an entry that %s', (_, values, wrong) => expect(Object.keys(wrongFields(values))).toEqual(wrong))

test.each([
  ['fewer hours on a closed project', { amount: 3 }, []],
  ['more hours on a used up process', { amount: 5 }, ['projectProcess']],
  ['another closed project', { project: { ...closed, id: 4 } }, ['project']],
])('a stored entry is checked for what has changed: %s', (_, change, wrong) => {
  const stored = { ...entry, id: 2, project: closed, projectProcess: { ...step, planningAmount: 1 } }
  expect(Object.keys(wrongFields({ ...stored, ...change }, stored))).toEqual(wrong)
})

const [start, end] = ['2026-03-12T08:00', '2026-03-12T10:30']
test.each([
  ['an amount has no times', 'ANZAHL', { amount: 1 }, { amount: 1, startDateTime: null, endDateTime: null }],
  ['a stopwatch keeps its times', 'STOPUHR', { amount: 1 }, { amount: 1 }],
  // In another time zone, the entry can start on the day after the one that it was booked on.
  ['another comment keeps the booked day and hours', 'VON_BIS', { comment: 'neu' }, { comment: 'neu' }],
  ['another break keeps the booked day', 'VON_BIS', { pause: 30 }, { pause: 30, amount: 2 }],
  [
    'another start sets both',
    'VON_BIS',
    { startDateTime: start },
    { startDateTime: start, date: '2026-03-12', amount: 2.5 },
  ],
])('%s', (_, timeTrackingKind, input, sent) => {
  const stored = { timeTrackingKind, date: '2026-03-11', startDateTime: start, endDateTime: end }
  const change = { values: { ...stored, ...input }, stored, mask: { isCreateMode: false } as never }
  expect(projectTimeForm.input!(input, change)).toEqual(sent)
})

const proposed = { date: '2026-03-12', amount: 0, pause: 0, startDateTime: start, endDateTime: '2026-03-12T08:01' }
test.each([
  ['a typed amount sets the end', 'VON_BIS', { amount: 3 }, ['2026-03-12T08:00', '2026-03-12T11:00', 3]],
  [
    'the day of the amount counts',
    'VON_BIS',
    { date: '2026-03-10', amount: 3 },
    ['2026-03-10T08:00', '2026-03-10T11:00', 3],
  ],
  [
    'an amount with a break ends later',
    'VON_BIS',
    { amount: 3, pause: 30 },
    ['2026-03-12T08:00', '2026-03-12T11:30', 3],
  ],
  ['a long amount starts earlier', 'VON_BIS', { amount: 20 }, ['2026-03-12T03:59', '2026-03-12T23:59', 20]],
  ['without an amount the proposal stays', 'VON_BIS', {}, [start, '2026-03-12T08:01', 0]],
  ['the net time becomes the amount', 'ANZAHL', { amount: 1, endDateTime: end, pause: 30 }, [start, end, 2]],
  ['an untouched proposal is no amount', 'ANZAHL', {}, [start, '2026-03-12T08:01', 0]],
])('switching between times and an amount: %s', (_, kind, given, expected) => {
  const before = { ...proposed, ...given, timeTrackingKind: kind === 'ANZAHL' ? 'VON_BIS' : 'ANZAHL' }
  const values = { ...before, timeTrackingKind: kind }
  const change = { values, before }
  const caused = effectsOfChange(effectsOf(projectTimeForm), 'timeTrackingKind', change)
  const after: typeof proposed = { ...values, ...Object.fromEntries(caused) }
  expect([after.startDateTime.slice(0, 16), after.endDateTime.slice(0, 16), after.amount]).toEqual(expected)
})

const open = (defaultValues: FormValues) => {
  const { getValues, register } = renderHook(() => {
    const form = useForm<FormValues>({ defaultValues })
    useFieldChangeEffects(effectsOf(projectTimeForm), form)
    return form
  }).result.current
  const change = (name: string, value: unknown) =>
    act(() => void register(name).onChange({ target: { name, value }, type: 'change' }))
  return { getValues, change }
}

test('a later start moves the end along, which returns when the start is corrected', () => {
  const { getValues, change } = open({ startDateTime: '2026-03-12T08:50', endDateTime: '2026-03-12T09:30' })
  const endAfter = (time: string) => {
    change('startDateTime', `2026-03-12T${time}`)
    return getValues('endDateTime').slice(0, 16)
  }
  expect(['09:50', '10:50', '09:10'].map(endAfter)).toEqual([
    '2026-03-12T09:50',
    '2026-03-12T10:50',
    '2026-03-12T09:30',
  ])
})

test('the amount is that of the times with their break, also after switching twice', () => {
  const { getValues, change } = open({ ...proposed, amount: 3, timeTrackingKind: 'ANZAHL' })
  change('timeTrackingKind', 'VON_BIS')
  change('pause', 30)
  change('timeTrackingKind', 'ANZAHL')
  expect(getValues('amount')).toBe(2.5)
})

test('a typed amount and its day return when the user looks at the times and switches back', () => {
  const { getValues, change } = open({ ...proposed, endDateTime: '2026-03-12T10:00', timeTrackingKind: 'VON_BIS' })
  change('timeTrackingKind', 'ANZAHL')
  change('date', '2026-03-10')
  change('amount', 4)
  change('timeTrackingKind', 'VON_BIS')
  expect(getValues('endDateTime').slice(0, 16)).toBe('2026-03-10T12:00')
  change('timeTrackingKind', 'ANZAHL')
  expect(getValues(['date', 'amount'])).toEqual(['2026-03-10', 4])
})
