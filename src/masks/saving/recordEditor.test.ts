import { createFormControl, type ResolverResult } from 'react-hook-form'
import { expect, test } from 'vitest'
import type { FormSaveResult } from '../record/form.ts'
import type { FormValues } from '../record/values.ts'
import { listErrors } from './formErrors.ts'
import { createRecordEditor, type RecordEditor, type Steps, type Words } from './recordEditor.ts'

type Phase = ReturnType<RecordEditor['getState']>['phase']
type SaveOptions = Parameters<RecordEditor['save']>[0]

const record = { id: 7, title: 'Alt', note: 'Text' }
const lost: FormSaveResult = { failed: { error: new Error('502'), errors: [] } }
const refusedTitle: FormSaveResult = {
  failed: { error: new Error('Nein'), errors: [{ message: 'Schon vergeben', property: 'title' }] },
}
const colleague = { locked: true, user: { displayName: 'Kollegin' } }

/** A form that nobody draws, and a server that answers when the scenario says so. */
function open(stored: FormValues = record, kept: { words?: Words } = {}) {
  const form = createFormControl<FormValues>({
    resolver: (values): ResolverResult<FormValues> =>
      values.title ? { values, errors: {} } : { values: {}, errors: { title: { type: 'required', message: 'Fehlt' } } },
  })
  form.reset(stored)
  const seen = { sent: [] as FormValues[], outcomes: [] as string[], phases: [] as Phase[] }
  const server = {
    answers: [] as (FormSaveResult | Promise<FormSaveResult>)[],
    holder: { locked: false } as Awaited<ReturnType<NonNullable<Steps['holder']>>>,
    defaults: Promise.resolve(true),
    confirm: 'send' as Awaited<ReturnType<NonNullable<Steps['confirm']>>>,
  }
  const steps: Steps = {
    arrive: () => server.defaults,
    holder: async () => server.holder,
    confirm: async () => server.confirm,
    send: async ({ changes }) => {
      seen.sent.push(changes)
      return (await server.answers.shift()) ?? { saved: { id: 7 } }
    },
    onSaved: (_saved, _options, outcome) => seen.outcomes.push(outcome),
  }
  const editor = createRecordEditor(stored, form, () => steps, {
    get: () => kept.words,
    keep: (words) => {
      kept.words = words
    },
  })
  editor.subscribe(() => {
    const { phase } = editor.getState()
    if (seen.phases.at(-1) !== phase) seen.phases.push(phase)
  })
  const type = (changes: FormValues) => {
    form.setValues(changes)
    editor.typed()
  }
  const marks = () => Object.fromEntries(listErrors(form.getErrors()).map(({ name, message }) => [name, message]))
  /** Begins a save, and answers once its request is on the way. */
  const saveSlowly = async (options?: SaveOptions) => {
    let answer = (_: FormSaveResult) => {}
    server.answers.push(new Promise((resolve) => (answer = resolve)))
    const saving = editor.save(options)
    await expect.poll(() => editor.getState().phase).toBe('sending')
    return async (result: FormSaveResult = { saved: { id: 7 } }) => {
      answer(result)
      return saving
    }
  }
  return { editor, form, marks, seen, server, kept, type, saveSlowly }
}

type Screen = ReturnType<typeof open>
interface Outcome {
  phase: Phase
  sent: FormValues[]
  values?: FormValues
  marks?: Record<string, unknown>
  outcomes?: string[]
  contested?: string[]
}

test.each<[string, (screen: Screen) => Promise<unknown>, Outcome]>([
  [
    'a typed value is sent',
    async ({ type, editor }) => {
      type({ title: 'Neu' })
      await editor.save()
    },
    { phase: 'finished', sent: [{ title: 'Neu' }], outcomes: ['finished'] },
  ],
  [
    'typing during a save keeps the form open, and is sent by the next',
    async ({ type, editor, saveSlowly }) => {
      type({ title: 'Neu' })
      const answer = await saveSlowly()
      type({ note: 'Mehr' })
      await answer()
      await editor.save()
    },
    { phase: 'finished', sent: [{ title: 'Neu' }, { note: 'Mehr' }], outcomes: ['open', 'finished'] },
  ],
  [
    'typing during a save that takes all is sent at once',
    async ({ type, saveSlowly }) => {
      type({ title: 'Neu' })
      const answer = await saveSlowly({ all: true })
      type({ note: 'Mehr' })
      await answer()
    },
    { phase: 'finished', sent: [{ title: 'Neu' }, { note: 'Mehr' }], outcomes: ['open', 'finished'] },
  ],
  [
    'a double click saves once',
    async ({ type, editor }) => {
      type({ title: 'Neu' })
      await Promise.all([editor.save(), editor.save()])
    },
    { phase: 'finished', sent: [{ title: 'Neu' }] },
  ],
  [
    'a colleague’s change during typing leaves the typed field',
    async ({ type, editor }) => {
      type({ title: 'Meins' })
      editor.follow({ ...record, title: 'Deins', note: 'Deine' })
      editor.follow({ ...record, title: 'Deins', note: 'Deine zweite' })
    },
    { phase: 'idle', sent: [], values: { title: 'Meins', note: 'Deine zweite' }, contested: ['title'] },
  ],
  [
    'a colleague’s change during a save is not sent back',
    async ({ type, editor, saveSlowly }) => {
      type({ title: 'Meins' })
      const answer = await saveSlowly()
      editor.follow({ ...record, note: 'Deine' })
      await answer()
      type({ title: 'Noch eins' })
      await editor.save()
    },
    { phase: 'finished', sent: [{ title: 'Meins' }, { title: 'Noch eins' }], values: { note: 'Deine' } },
  ],
  [
    'after a lost answer the value stays, and a click sends it again',
    async ({ type, editor, server, marks }) => {
      server.answers.push(lost)
      type({ title: 'Neu' })
      expect(await editor.save()).toBeUndefined()
      expect([editor.getState().phase, marks()]).toEqual(['refused', { title: '502' }])
      await editor.save()
    },
    { phase: 'finished', sent: [{ title: 'Neu' }, { title: 'Neu' }], marks: {} },
  ],
  [
    'a refused field says why',
    async ({ type, editor, server }) => {
      server.answers.push(refusedTitle)
      type({ title: 'Neu' })
      await editor.save()
    },
    { phase: 'refused', sent: [{ title: 'Neu' }], values: { title: 'Neu' }, marks: { title: 'Schon vergeben' } },
  ],
  [
    'a wrong field is not sent',
    async ({ type, editor }) => {
      type({ title: '' })
      await editor.save()
    },
    { phase: 'refused', sent: [], marks: { title: 'Fehlt' } },
  ],
  [
    'leaving or discarding before anything was sent gives the save up',
    async ({ type, editor }) => {
      type({ title: 'Neu' })
      const saving = editor.save()
      editor.giveUp()
      await saving
    },
    { phase: 'idle', sent: [], outcomes: [] },
  ],
  [
    'leaving or discarding during the request does nothing further with the record',
    async ({ type, editor, saveSlowly }) => {
      type({ title: 'Neu' })
      const answer = await saveSlowly({ finish: () => expect.fail('a discarded mail must not be sent') })
      editor.giveUp()
      await answer()
    },
    { phase: 'idle', sent: [{ title: 'Neu' }], outcomes: ['left'] },
  ],
  [
    'nothing is sent while nobody knows who holds the record',
    async ({ type, editor, server }) => {
      server.holder = undefined
      type({ title: 'Neu' })
      await editor.save()
    },
    {
      phase: 'refused',
      sent: [],
      values: { title: 'Neu' },
      marks: { title: expect.stringContaining('Speichern ist gerade nicht möglich') },
    },
  ],
  [
    'what a colleague’s lock keeps from being saved is sent when the record is free',
    async ({ type, editor, server, seen, marks }) => {
      server.holder = colleague
      type({ title: 'Neu' })
      await editor.saveTyped()
      await editor.saveTyped()
      expect([seen.sent, marks(), editor.isWaiting()]).toEqual([[], { title: 'Objekt durch Kollegin geöffnet' }, true])
      server.holder = { locked: false }
      await editor.retry()
    },
    { phase: 'finished', sent: [{ title: 'Neu' }], marks: {} },
  ],
  [
    'what the colleague has written in the same field is replaced only by the user',
    async ({ type, editor, server, seen, marks }) => {
      server.holder = colleague
      type({ title: 'Meins' })
      await editor.saveTyped()
      editor.follow({ ...record, title: 'Deins' })
      server.holder = { locked: false }
      await editor.retry()
      expect([seen.sent, marks()]).toEqual([[], { title: expect.stringContaining('von jemand anderem geändert') }])
      editor.comeBack()
      await editor.saveTyped()
    },
    { phase: 'finished', sent: [{ title: 'Meins' }], marks: {} },
  ],
  [
    'late defaults are part of the save that waited for them',
    async ({ type, editor, server, seen }) => {
      let arrive = (_isWhole: boolean) => {}
      server.defaults = new Promise((resolve) => (arrive = resolve))
      type({ title: 'Neu' })
      const saving = editor.save()
      expect(seen.phases).toEqual(['waiting for defaults'])
      editor.follow({ ...record, note: 'Vorgabe' })
      arrive(true)
      await saving
    },
    { phase: 'finished', sent: [{ title: 'Neu' }], values: { note: 'Vorgabe' }, contested: [] },
  ],
  [
    'without its defaults a record is saved only by a second click',
    async ({ type, editor, server }) => {
      server.defaults = Promise.resolve(false)
      type({ title: 'Neu' })
      await editor.save()
      expect(editor.getState().phase).toBe('refused')
      server.defaults = Promise.resolve(true)
      await editor.save()
    },
    { phase: 'finished', sent: [{ title: 'Neu' }] },
  ],
  [
    'a change that the user takes back in the question is gone',
    async ({ type, editor, server }) => {
      server.confirm = 'discard'
      type({ title: 'Neu' })
      await editor.saveTyped()
    },
    { phase: 'idle', sent: [], values: { title: 'Alt' } },
  ],
])('%s', async (_, scenario, { phase, sent, values = {}, marks, outcomes, contested }) => {
  const screen = open()
  await scenario(screen)
  expect(screen.editor.getState().phase).toBe(phase)
  expect(screen.seen.sent).toEqual(sent)
  expect(screen.form.getValues()).toMatchObject(values)
  if (marks) expect(screen.marks()).toEqual(marks)
  if (outcomes) expect(screen.seen.outcomes).toEqual(outcomes)
  if (contested) expect(screen.editor.getState().contested).toEqual(contested)
})

test('the phases of a save follow one another', async () => {
  const { editor, type, seen } = open()
  type({ title: 'Neu' })
  await editor.save()
  expect(seen.phases).toEqual(['waiting for defaults', 'asking', 'sending', 'finished'])
})

test('a user who comes back to a record finds what was refused, and why', async () => {
  const first = open()
  first.server.holder = colleague
  first.type({ title: 'Neu' })
  await first.editor.saveTyped()

  const second = open(record, first.kept)
  second.editor.takeUp()
  expect([second.form.getValues('title'), second.marks()]).toEqual(['Neu', { title: 'Objekt durch Kollegin geöffnet' }])
  await second.editor.retry()
  expect(second.seen.sent).toEqual([{ title: 'Neu' }])
  expect(second.kept.words).toBeUndefined()
})

test('an error in a step ends the save: the next one begins anew', async () => {
  const { editor, type, server } = open()
  type({ title: 'Neu' })
  server.answers.push(Promise.reject(new Error('broken')))
  await expect(editor.save()).rejects.toThrow('broken')
  expect(editor.isBusy()).toBe(false)
  await editor.save()
  expect(editor.getState().phase).toBe('finished')
})
