import { act, renderHook } from '@testing-library/react'
import { useForm, useWatch } from 'react-hook-form'
import { expect, test, vi } from 'vitest'
import { topicInTitle } from '../fields/topicMarks.ts'
import { type FieldEffects, idLinkEffects, joinEffects, useFieldChangeEffects } from './fieldEffects.ts'
import type { FormValues } from './values.ts'

const open = (effects: FieldEffects, defaultValues: FormValues) =>
  renderHook(() => {
    const form = useForm({ defaultValues })
    useFieldChangeEffects(effects, form)
    return form
  }).result.current

test('a picked record sets its id and linked records, and clearing it clears them', () => {
  const form = open(
    joinEffects(idLinkEffects({ project: { to: 'projectId', empty: 0 }, partner: { to: 'partnerId', empty: 0 } }), {
      project: (project) => ({ partner: project?.partner ?? null }),
    }),
    { project: null, partner: null, projectId: 0, partnerId: 0 },
  )
  act(() => form.setValue('project', { id: 7, partner: { id: 3 } }))
  expect(form.getValues()).toMatchObject({ projectId: 7, partner: { id: 3 }, partnerId: 3 })
  expect(form.getFieldState('partnerId').isDirty).toBe(true)
  act(() => form.setValue('project', null))
  expect(form.getValues()).toMatchObject({ projectId: 0, partner: null, partnerId: 0 })
})

test('a reset causes no effects, and the chain ends when a value stays the same', () => {
  const a = vi.fn(() => ({ b: 2 }))
  const b = vi.fn(() => ({ a: 1 }))
  const form = open({ a, b }, { a: 0, b: 0 })
  act(() => form.reset({ a: 5, b: 5 }))
  expect(a).not.toHaveBeenCalled()
  act(() => form.setValue('a', 1))
  expect(form.getValues()).toEqual({ a: 1, b: 2 })
  expect([a.mock.calls.length, b.mock.calls.length]).toEqual([1, 1])
  expect(a).toHaveBeenCalledWith(1, 5, { values: { a: 1, b: 5 }, before: { a: 5, b: 5 }, chosen: new Set() })
})

test.each<FieldEffects>([
  { 'address.contact': (contact) => ({ contactId: contact?.id ?? 0 }) },
  { address: (address) => ({ contactId: address?.contact?.id ?? 0 }) },
])('a record and its parts change together: %o', (effects) => {
  const form = open(effects, { address: null })
  act(() => form.setValue('address', { partner: { id: 1 }, contact: { id: 4 } }))
  expect(form.getValues('contactId')).toBe(4)
  act(() => form.setValue('address.contact', { id: 5 }))
  expect(form.getValues('contactId')).toBe(5)
})

test('a component that watches both fields receives the latest values of both', async () => {
  const { result } = renderHook(() => {
    const form = useForm({ defaultValues: { a: 0, b: 0 } as FormValues })
    useFieldChangeEffects({ a: (a) => ({ b: a * 2 }) }, form)
    return { form, watched: useWatch({ control: form.control, name: ['a', 'b'] }) }
  })
  await act(async () => result.current.form.setValue('a', 1))
  expect(result.current.watched).toEqual([1, 2])
})

test('an effect sees a corrected choice as the first one, but never replaces what the user has chosen', () => {
  const form = open({ start: (start, _, { values }) => ({ end: Math.max(start, values.end) }) }, { start: 1, end: 2 })
  const choose = (name: string, value: unknown) => {
    act(() => void form.register(name).onChange({ type: 'change', target: { name, value } }))
    return form.getValues('end')
  }
  expect([9, 5, 1].map((start) => choose('start', start))).toEqual([9, 5, 2])
  choose('start', 5)
  choose('end', 5)
  expect(choose('start', 3)).toBe(5)
})

const [repair, support] = [[{ name: 'Wartung' }], [{ name: '2 Technik' }]]
test.each([
  ['Wartung', [repair, []], 'Wartung'],
  ['Wartung ', [repair, support], 'Wartung | Technik'],
  ['Alpha', [support, []], 'Alpha'],
  ['', [repair, support], 'Technik'],
  ['', [repair, []], ''],
])('a typed title "%s" stays when the topic changes', async (typed, topics, expected) => {
  const form = open({ topicMarkList: topicInTitle }, { title: '', topicMarkList: [] })
  const choose = (name: string, value: unknown) =>
    act(() => form.register(name).onChange({ type: 'change', target: { name, value } }))
  if (typed) await choose('title', typed)
  for (const topic of topics) await choose('topicMarkList', topic)
  expect(form.getValues('title').trimEnd()).toBe(expected)
})
