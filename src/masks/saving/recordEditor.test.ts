import { act, cleanup, renderHook } from '@testing-library/react'
import { useSyncExternalStore } from 'react'
import { createFormControl, type ResolverResult } from 'react-hook-form'
import { expect, test, vi } from 'vitest'
import { useNotices } from '../../core/notify.ts'
import { useInputKeeper } from '../../ui/stack/leaving.ts'
import type { FormSaveResult } from '../record/form.ts'
import { effectsOf, inseparableIn, partnerWithContact } from '../record/linkedRecords.ts'
import type { FormValues } from '../record/values.ts'
import { listErrors } from './formErrors.ts'
import { createRecordEditor, type EditorOptions, type RecordEditor, type Steps } from './recordEditor.ts'
import { useEditorPlace, useKeptForm, useRecordEditor } from './useRecordEditor.ts'

type Phase = ReturnType<RecordEditor['getState']>['phase']
type SaveOptions = Parameters<RecordEditor['save']>[0]

const record = { id: 7, title: 'Alt', note: 'Text' }
const lost: FormSaveResult = { failed: { error: new Error('502'), errors: [] } }
const refusedTitle: FormSaveResult = {
  failed: { error: new Error('Nein'), errors: [{ message: 'Schon vergeben', property: 'title' }] },
}
const changed = expect.stringContaining('von jemand anderem geändert')
const colleague = { locked: true, user: { displayName: 'Kollegin' } }

/** Opens a form without a screen, and a server that answers when the test says so. */
function open(stored: FormValues = record, options: EditorOptions = {}) {
  const form = createFormControl<FormValues>({
    resolver: (values): ResolverResult<FormValues> =>
      values.title ? { values, errors: {} } : { values: {}, errors: { title: { type: 'required', message: 'Fehlt' } } },
  })
  form.reset(stored)
  const seen = { sent: [] as FormValues[], updated: [] as unknown[], outcomes: [] as string[], phases: [] as Phase[] }
  const server = {
    answers: [] as (FormSaveResult | Promise<FormSaveResult>)[],
    holder: { locked: false } as Awaited<ReturnType<NonNullable<Steps['holder']>>>,
    /** Runs when the record is locked. */
    news: () => {},
    writing: undefined as string | undefined,
    defaults: Promise.resolve(true),
    confirm: (async () => 'send') as NonNullable<Steps['confirm']>,
    /** Converts records for the form. */
    read: ((saved) => saved) as NonNullable<Steps['read']>,
  }
  const steps: Steps = {
    arrive: () => server.defaults,
    writing: () => server.writing,
    holder: async () => {
      server.news()
      return server.holder
    },
    confirm: (change) => server.confirm(change),
    send: async ({ changes, foundId }) => {
      seen.sent.push(changes)
      if (foundId) seen.updated.push(foundId)
      return (await server.answers.shift()) ?? { saved: { id: 7 } }
    },
    read: (saved) => server.read(saved),
    onSaved: (_saved, _options, outcome) => seen.outcomes.push(outcome),
  }
  const kept: { editor?: object } = {}
  const place = {
    get: () => kept.editor,
    keep: (editor?: object) => {
      kept.editor = editor
    },
  }
  const editor = createRecordEditor(stored, form, () => steps, { hasSaveButton: false, place, ...options })
  editor.subscribe(() => {
    const { phase } = editor.getState()
    if (seen.phases.at(-1) !== phase) seen.phases.push(phase)
  })
  const type = (changes: FormValues) => {
    form.setValues(changes)
    editor.typed()
  }
  const marks = () => Object.fromEntries(listErrors(form.getErrors()).map(({ name, message }) => [name, message]))
  /** Starts a save and resolves when its request has been sent. */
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
    'sends a typed value',
    async ({ type, editor }) => {
      type({ title: 'Neu' })
      await editor.save()
    },
    { phase: 'finished', sent: [{ title: 'Neu' }], outcomes: ['finished'] },
  ],
  [
    'stays open after typing during a save, and sends the change with the next one',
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
    'sends a change made during a save if the user saves again, and stays open for what they type after that',
    async ({ type, editor, saveSlowly }) => {
      type({ title: 'Neu' })
      const answer = await saveSlowly()
      type({ title: 'Neu und mehr' })
      const second = editor.save()
      expect(editor.save(), 'a double click').toBe(second)
      type({ title: 'Neu und mehr, ab', note: 'Ha' })
      await answer()
      await second
    },
    {
      phase: 'idle',
      sent: [{ title: 'Neu' }, { title: 'Neu und mehr, ab', note: 'Ha' }],
      values: { title: 'Neu und mehr, ab', note: 'Ha' },
      outcomes: ['open', 'open'],
    },
  ],
  [
    'immediately sends a change made during a save with `all`',
    async ({ type, saveSlowly }) => {
      type({ title: 'Neu' })
      const answer = await saveSlowly({ all: true })
      type({ note: 'Mehr' })
      await answer()
    },
    { phase: 'finished', sent: [{ title: 'Neu' }, { note: 'Mehr' }], outcomes: ['open', 'finished'] },
  ],
  [
    'does not take the server’s version of a sent text for a change by a colleague',
    async ({ type, editor, saveSlowly }) => {
      type({ note: 'Danke' })
      const answer = await saveSlowly()
      type({ note: 'Danke sehr' })
      await answer({ saved: { id: 7, note: '<p>Danke</p>' } })
      editor.follow({ ...record, note: '<p>Danke</p>' })
      expect(editor.getState().contested).toEqual([])
      editor.follow({ ...record, note: 'Deine' })
    },
    { phase: 'idle', sent: [{ note: 'Danke' }], values: { note: 'Danke sehr' }, contested: ['note'] },
  ],
  [
    'saves once on a double click',
    async ({ type, editor }) => {
      type({ title: 'Neu' })
      await Promise.all([editor.save(), editor.save()])
    },
    { phase: 'finished', sent: [{ title: 'Neu' }] },
  ],
  [
    'keeps the typed field when a colleague changes the record',
    async ({ type, editor }) => {
      type({ title: 'Meins' })
      editor.follow({ ...record, title: 'Deins', note: 'Deine' })
      editor.follow({ ...record, title: 'Deins', note: 'Deine zweite' })
    },
    { phase: 'idle', sent: [], values: { title: 'Meins', note: 'Deine zweite' }, contested: ['title'] },
  ],
  [
    'does not revert a colleague’s change that arrives during a save',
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
    'keeps the value after a lost answer, and sends it again on click',
    async ({ type, editor, server, marks }) => {
      server.answers.push(lost)
      type({ title: 'Neu' })
      expect(await editor.save()).toBeUndefined()
      expect([editor.getState().phase, marks()]).toEqual(['refused', { title: 'Wartet auf den Server' }])
      await editor.save()
    },
    { phase: 'finished', sent: [{ title: 'Neu' }, { title: 'Neu' }], marks: {} },
  ],
  [
    'shows the reason at a refused field',
    async ({ type, editor, server }) => {
      server.answers.push(refusedTitle)
      type({ title: 'Neu' })
      await editor.save()
    },
    { phase: 'refused', sent: [{ title: 'Neu' }], values: { title: 'Neu' }, marks: { title: 'Schon vergeben' } },
  ],
  [
    'does not send an invalid field',
    async ({ type, editor }) => {
      type({ title: '' })
      await editor.save()
    },
    { phase: 'refused', sent: [], marks: { title: 'Fehlt' } },
  ],
  [
    'sends nothing if the user leaves or discards before the request',
    async ({ type, editor }) => {
      type({ title: 'Neu' })
      const saving = editor.save()
      editor.giveUp()
      await saving
    },
    { phase: 'idle', sent: [], outcomes: [] },
  ],
  [
    'runs no further steps if the user leaves or discards during the request',
    async ({ type, editor, saveSlowly }) => {
      type({ title: 'Neu' })
      const answer = await saveSlowly({ finish: () => expect.fail('a discarded mail must not be sent') })
      editor.giveUp()
      await answer()
    },
    { phase: 'idle', sent: [{ title: 'Neu' }], outcomes: ['left'] },
  ],
  [
    'sends nothing while the lock is unknown',
    async ({ type, editor, server }) => {
      server.holder = undefined
      type({ title: 'Neu' })
      await editor.save()
    },
    {
      phase: 'refused',
      sent: [],
      values: { title: 'Neu' },
      marks: { title: expect.stringContaining('Wartet auf den Server') },
    },
  ],
  [
    'sends changes that waited for a colleague’s lock when the record is free',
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
    'does not overwrite a change that a colleague has saved just before the lock',
    async ({ type, editor, server, seen, marks }) => {
      type({ title: 'Meins', note: 'Meine' })
      let newest: FormValues | undefined = { ...record, title: 'Deins' }
      server.news = () => {
        if (newest) editor.follow(newest)
        newest = undefined
      }
      await editor.saveTyped()
      expect([seen.sent, marks()]).toEqual([[{ note: 'Meine' }], { title: changed }])
      editor.comeBack('note')
      type({ note: 'Meine zweite' })
      await editor.saveTyped()
      expect([seen.sent.at(-1), marks()]).toEqual([{ note: 'Meine zweite' }, { title: changed }])
      editor.comeBack('title')
      await editor.saveTyped()
      expect(seen.sent.at(-1)).toEqual({ title: 'Meins' })
    },
    { phase: 'finished', sent: expect.any(Array), marks: {}, contested: [] },
  ],
  [
    'does not take its own change for a colleague’s if the answer was lost',
    async ({ type, editor, server }) => {
      server.answers.push(lost)
      type({ title: 'Eins' })
      await editor.saveTyped()
      editor.comeBack('title')
      type({ title: 'Eins zwei' })
      server.news = () => editor.follow({ ...record, title: 'Eins' })
      await editor.saveTyped()
    },
    { phase: 'finished', sent: [{ title: 'Eins' }, { title: 'Eins zwei' }], marks: {}, contested: [] },
  ],
  [
    'does not take an older version for its own after a colleague has restored it',
    async ({ type, editor, server, marks }) => {
      type({ title: 'Alt 1' })
      await editor.saveTyped()
      type({ title: 'Alt 1 2' })
      server.news = () => editor.follow(record)
      await editor.saveTyped()
      expect(marks()).toEqual({ title: changed })
    },
    { phase: 'refused', sent: [{ title: 'Alt 1' }], values: { title: 'Alt 1 2' }, contested: ['title'] },
  ],
  [
    'does not send the text that the user is typing with another field',
    async ({ type, editor, server, seen }) => {
      server.writing = 'title'
      type({ title: 'Ne', note: 'Fertig' })
      await editor.saveTyped()
      type({ title: 'Neu' })
      await editor.saveTyped()
      expect(seen.sent).toEqual([{ note: 'Fertig' }])
      server.writing = undefined
      await editor.saveTyped()
    },
    { phase: 'finished', sent: [{ note: 'Fertig' }, { title: 'Neu' }] },
  ],
  [
    'does not send what the user is typing when it sends refused changes again',
    async ({ type, editor, server }) => {
      server.holder = undefined
      type({ title: 'Neu' })
      await editor.saveTyped()
      server.holder = { locked: false }
      type({ note: 'Hal' })
      await editor.retry()
    },
    { phase: 'finished', sent: [{ title: 'Neu' }], values: { note: 'Hal' }, marks: {} },
  ],
  [
    'overwrites a colleague’s change to the same field only after the user returns to it',
    async ({ type, editor, server, seen, marks }) => {
      server.holder = colleague
      type({ title: 'Meins' })
      await editor.saveTyped()
      editor.follow({ ...record, title: 'Deins' })
      server.holder = { locked: false }
      await editor.retry()
      expect([seen.sent, marks()]).toEqual([[], { title: changed }])
      editor.comeBack('title')
      await editor.saveTyped()
    },
    { phase: 'finished', sent: [{ title: 'Meins' }], marks: {} },
  ],
  [
    'includes late defaults in the save that waited for them',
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
    'saves without missing defaults only on a second click',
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
    'reverts a change that the user discards when asked',
    async ({ type, editor, server }) => {
      server.confirm = async () => ({ discard: ['title'] })
      type({ title: 'Neu' })
      await editor.saveTyped()
    },
    { phase: 'idle', sent: [], values: { title: 'Alt' } },
  ],
  [
    'only reverts the discarded field, and sends the earlier refused one again',
    async ({ type, editor, server }) => {
      server.answers.push(lost)
      type({ title: 'Neu' })
      await editor.saveTyped()
      server.confirm = async ({ changes }) => ('note' in changes ? { discard: ['note'] } : 'send')
      type({ note: 'Falsch' })
      await editor.saveTyped()
    },
    {
      phase: 'finished',
      sent: [{ title: 'Neu' }, { title: 'Neu' }],
      values: { title: 'Neu', note: 'Text' },
      marks: {},
    },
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

test('leaving waits for a save that has been sent, unless it can be stopped', async () => {
  const { editor, type, saveSlowly } = open()
  type({ title: 'Neu' })
  expect(await editor.ending(), 'nothing has been sent').toBeUndefined()
  const answer = await saveSlowly()
  const ending = editor.ending()
  await answer()
  expect(await ending, 'the form closes itself').toBe(false)

  type({ title: 'Brief' })
  const finish = await saveSlowly({ finish: async () => true })
  expect(await editor.ending(), 'a mail that is not sent yet').toBeUndefined()
  await finish()
})

test('a save runs through its phases in order', async () => {
  const { editor, type, seen } = open()
  type({ title: 'Neu' })
  await editor.save()
  expect(seen.phases).toEqual(['waiting for defaults', 'asking', 'sending', 'finished'])
})

test('a text that the form shows in two parts is not taken for a change by a colleague', async () => {
  const { editor, type, server, saveSlowly } = open({ id: 7, title: 'Mail', text: 'Hallo', quote: 'Zitat' })
  server.read = ({ text, ...saved }) => ({ ...saved, text: text.split('|')[0], quote: text.split('|')[1] })
  type({ text: 'Danke' })
  const answer = await saveSlowly()
  type({ text: 'Danke sehr', quote: 'Zitat!' })
  const saved = { id: 7, title: 'Mail', text: '<p>Danke</p>|<p>Zitat</p>' }
  await answer({ saved })
  editor.follow(server.read(saved))
  expect(editor.getState().contested).toEqual([])
  editor.follow(server.read({ ...saved, text: 'Deine|<p>Zitat</p>' }))
  expect(editor.getState().contested).toEqual(['text'])
})

test("a colleague's change is replaced after the user has had time to notice it", async () => {
  const { editor, type, seen } = open(record, { hasSaveButton: true })
  type({ title: 'Meins' })
  editor.follow({ ...record, title: 'Deins' })
  await editor.save()
  expect(seen.phases.at(-1), 'a click that the warning has overtaken').toBe('refused')
  vi.setSystemTime(Date.now() + 1000)
  await editor.save()
  expect(seen.phases.at(-1)).toBe('finished')
  vi.useRealTimers()
})

test('a quoted mail stays with its text when the answer of a save divides them differently', async () => {
  const { editor, form, type, saveSlowly } = open(record, { inseparable: [['text', 'quote']] })
  type({ text: 'Danke', quote: 'Zitat' })
  const answer = await saveSlowly()
  type({ text: 'Danke sehr' })
  await answer()
  editor.follow({ ...record, text: 'Danke Zitat', quote: '' })
  expect(form.getValues()).toMatchObject({ text: 'Danke sehr', quote: 'Zitat' })
})

test('a company that the server describes with other fields is not taken for a change by a colleague', async () => {
  const { editor, type, marks, seen, saveSlowly } = open({ ...record, company: null })
  type({ company: { data: { id: 5, name: 'Kehl' } } })
  const answer = await saveSlowly()
  const saved = { ...record, company: { id: 90, data: { id: 5, name: 'Kehl', number: '10005' } } }
  await answer({ saved })
  editor.follow(saved)
  await editor.saveTyped()
  expect([marks(), seen.sent.length]).toEqual([{}, 1])
})

test('a record keeps its editor until all changes are stored', async () => {
  const { editor, type, server, kept, seen } = open()
  let fail = (_: FormSaveResult) => {}
  server.answers.push(new Promise((resolve) => (fail = resolve)))
  type({ title: 'Eins' })
  const first = editor.saveTyped()
  await expect.poll(() => editor.getState().phase).toBe('sending')
  type({ title: 'Alt' })
  expect(!!kept.editor, 'the running save replaces the text that the user has restored').toBe(true)
  type({ title: 'Eins zwei' })
  const second = editor.saveTyped()
  fail(lost)
  await Promise.all([first, second])
  expect([seen.sent, !!kept.editor]).toEqual([[{ title: 'Eins' }, { title: 'Eins zwei' }], false])
})

test('a user who returns to a record sees the refused changes and the reason', async () => {
  const seen: FormValues[] = []
  const visit = (steps: Partial<Steps>) =>
    renderHook(() => {
      const form = useKeptForm('note 7', record)
      const send: Steps['send'] = async ({ changes }) => ({ saved: { id: seen.push(changes) } })
      const options = { hasSaveButton: false, place: useInputKeeper<RecordEditor>('note 7') }
      return { form, editor: useRecordEditor(form, record, { ...steps, send }, options) }
    })
  const first = visit({ holder: async () => colleague })
  act(() => first.result.current.form.setValues({ title: 'Neu' }))
  await act(first.result.current.editor.saveTyped)
  first.unmount()

  const { form, editor } = visit({}).result.current
  expect([form.getValues('title'), form.getErrors('title')?.message]).toEqual(['Neu', 'Objekt durch Kollegin geöffnet'])
  await act(editor.retry)
  expect(seen).toEqual([{ title: 'Neu' }])
  expect(visit({}).result.current.editor).not.toBe(editor)
})

test('a preview saves by its own steps again after another screen of its record has closed', async () => {
  const seen: string[] = []
  const visit = (name: string) =>
    renderHook(() => {
      const form = useKeptForm('note 8', record)
      const send: Steps['send'] = async ({ changes }) => ({ saved: { id: seen.push(`${name}: ${changes.title}`) } })
      return { form, editor: useRecordEditor(form, record, { send }, { place: useInputKeeper('note 8') }) }
    })
  const { form, editor } = visit('preview').result.current
  const save = async (title: string) => {
    act(() => form.setValues({ title }))
    await act(editor.saveTyped)
  }
  form.setValues({ title: 'Eins' })
  editor.typed()
  const saving = editor.saveTyped()
  const drawer = visit('drawer')
  expect(drawer.result.current.editor).toBe(editor)
  await act(() => saving)
  await save('Zwei')
  drawer.unmount()
  await save('Drei')
  expect(seen.slice(1)).toEqual(['drawer: Zwei', 'preview: Drei'])
})

test('two open previews of a record keep the refused changes of both', async () => {
  const visit = () =>
    renderHook(() => {
      const form = useKeptForm('note 9', record)
      const steps: Steps = { holder: async () => colleague, send: async () => lost }
      const options = { hasSaveButton: false, place: useEditorPlace('note 9') }
      return { form, editor: useRecordEditor(form, record, steps, options) }
    })
  const previews = [visit(), visit()] as const
  for (const [index, changes] of [{ title: 'Neu' }, { note: 'Mehr' }].entries()) {
    const { form, editor } = previews[index]!.result.current
    act(() => form.setValues(changes))
    await act(editor.saveTyped)
  }
  for (const { unmount } of previews) unmount()
  const { editor, form } = visit().result.current
  expect(editor.unsaved()).toEqual({ title: 'Neu', note: 'Mehr' })
  act(() => form.setValues(record))
  await act(editor.saveTyped)
  cleanup()
  expect(visit().result.current.editor, 'nothing is left').not.toBe(editor)
})

test('a contact is only saved with the company for which it was chosen', async () => {
  const [ours, mine, theirs] = [1, 2, 3].map((id) => ({ businessPartner: { id }, businessPartnerId: id }))
  const { type, editor, server, seen, marks } = open(
    { ...record, ...ours, contact: null, contactId: 0 },
    { effects: effectsOf({ fields: partnerWithContact }), inseparable: inseparableIn(partnerWithContact) },
  )
  server.news = () => editor.follow({ ...record, ...theirs, contact: null, contactId: 0 })
  type({ ...mine, contact: { id: 9 }, contactId: 9 })
  await editor.saveTyped()
  expect([seen.sent, Object.keys(marks())]).toEqual([
    [],
    ['businessPartner', 'businessPartnerId', 'contact', 'contactId'],
  ])
  editor.comeBack('contact')
  await editor.saveTyped()
  expect(seen.sent).toEqual([{ ...mine, contact: { id: 9 }, contactId: 9 }])

  type({ contact: { id: 8 }, contactId: 8 })
  server.news = () => editor.follow({ ...record, ...theirs, contact: { id: 9 }, contactId: 9 })
  await editor.saveTyped()
  expect(seen.sent, 'a colleague has only changed the company').toHaveLength(1)
  editor.comeBack('contact')
  await editor.saveTyped()
  expect(seen.sent.at(-1)).toEqual({ ...mine, contact: { id: 8 }, contactId: 8 })
})

const typedNew = { title: 'Neu', note: 'Text', rows: [{ name: 'a' }] }
const storedNew = { id: 8, title: 'Neu', note: '<p>Text</p>', rows: [{ id: 1, name: 'a' }], number: 5 }
test.each([
  ['stored and nothing has changed', storedNew, {}, [typedNew, {}], [8]],
  ['stored and the user has typed more', storedNew, { title: 'Neuer' }, [typedNew, { title: 'Neuer' }], [8]],
  ['not stored', 'missing', { title: 'Neuer' }, [typedNew, { ...typedNew, title: 'Neuer' }], []],
  ['perhaps stored, and the user does not risk a second one', 'unknown', {}, [typedNew], []],
] as const)('a new record whose answer was lost is created once: %s', async (_, found, typed, sent, updated) => {
  const { editor, type, server, seen, form } = open({ title: '' })
  server.answers.push({ ...lost, find: async () => found })
  const asked: unknown[] = []
  server.confirm = async ({ foundId }) => {
    asked.push(foundId)
    return 'send'
  }
  type(typedNew)
  expect(editor.isPerhapsStored()).toBe(false)
  await editor.save()
  expect([editor.isPerhapsStored(), editor.isAnswerLost()]).toEqual([true, true])
  type(typed)
  server.answers.push({ saved: { id: 8 } })
  await editor.save()
  expect(editor.isAnswerLost()).toBe(found === 'unknown')
  expect([seen.sent, seen.updated]).toEqual([sent, updated])
  expect(asked.filter(Boolean), 'the questions about a new record are not asked again').toEqual(updated)
  expect(editor.getState()).toMatchObject({ phase: found === 'unknown' ? 'idle' : 'finished', contested: [] })
  expect(form.getValues()).toMatchObject({ title: 'Neu', ...typed })
})

test.each([
  ['nothing', ({ a, b }) => [a, b], [{ id: 1 }, { id: 2 }]],
  ['an entry is removed', ({ a }) => [a], [{ id: 1 }]],
  [
    'an entry is changed, which replaces the stored one',
    ({ a, b }) => [a, { ...b, iban: 'C' }],
    [{ id: 1 }, { iban: 'C' }],
  ],
  ['an entry is added', ({ a, b }) => [a, b, { iban: 'C' }], [{ id: 1 }, { id: 2 }, { iban: 'C' }]],
] as [string, (sent: Record<'a' | 'b', FormValues>) => FormValues[], FormValues[]][])(
  'the entries of a new record whose answer was lost are stored once: %s',
  async (_, typed, expected) => {
    const { editor, type, server, form } = open({ title: '', rows: [] })
    const sent = { a: { iban: 'A', bank: { id: 5 } }, b: { iban: 'B', bank: { id: 5 } } }
    const [a, b] = [sent.a, sent.b].map((row, index) => ({ ...row, id: index + 1, bank: { id: 5, name: 'Sparkasse' } }))
    server.answers.push({ ...lost, find: async () => ({ id: 8, title: 'Neu', rows: [b, a] }) })
    type({ title: 'Neu', rows: [sent.a, sent.b] })
    await editor.save()
    type({ rows: typed(sent) })
    let stored: FormValues = {}
    server.confirm = async (change) => {
      stored = change.stored
      return 'send'
    }
    await editor.save()
    const rows = [...form.getValues('rows')].sort((one, other) => (one.id ?? 9) - (other.id ?? 9))
    expect(rows).toMatchObject(expected)
    expect(rows).toHaveLength(expected.length)
    expect(stored.rows).toEqual([b, a])
  },
)

const [known, addedRow] = [{ id: 1, iban: 'A' }, { iban: 'A' }]
test.each([
  ['arrived', { id: 7, title: 'Neu', rows: [known, { ...addedRow, id: 2 }] }, {}],
  ['did not arrive', { id: 7, title: 'Alt', rows: [known] }, { title: 'Neu', rows: [known, addedRow] }],
])('a save of an existing record that %s is completed after a lost answer', async (_, found, expected) => {
  // Previews read the record before each save anyway.
  for (const isRead of [false, true]) {
    const { editor, type, server, seen } = open({ id: 7, title: 'Alt', rows: [known] })
    server.answers.push(isRead ? lost : { ...lost, find: async () => found })
    type({ title: 'Neu', rows: [known, addedRow] })
    await editor.save()
    if (isRead) server.news = () => editor.follow(found)
    await editor.save()
    expect(seen.sent[1]).toEqual(expected)
    expect(editor.getState()).toMatchObject({ phase: 'finished', contested: [] })
  }
})

test('a new record that is saved again during its first save is created once', async () => {
  const { editor, type, seen, saveSlowly } = open({ title: '' })
  type({ title: 'Neu' })
  const answer = await saveSlowly()
  type({ title: 'Neu und mehr' })
  const second = editor.save()
  await answer()
  await second
  expect([seen.sent, seen.updated]).toEqual([[{ title: 'Neu' }, { title: 'Neu und mehr' }], [7]])
  expect(seen.outcomes).toEqual(['open', 'finished'])
})

test('a second save does not follow if the user leaves the form', async () => {
  const { editor, type, seen, saveSlowly } = open()
  type({ title: 'Neu' })
  const answer = await saveSlowly()
  type({ title: 'Neu und mehr' })
  const second = editor.save()
  editor.giveUp()
  await answer()
  await second
  expect(seen.sent).toEqual([{ title: 'Neu' }])
})

test('an error in a step ends the save, and the next one starts again', async () => {
  const { editor, type, server } = open()
  type({ title: 'Neu' })
  server.answers.push(Promise.reject(new Error('broken')))
  await expect(editor.save()).rejects.toThrow('broken')
  expect(editor.isBusy()).toBe(false)
  await editor.save()
  expect(editor.getState().phase).toBe('finished')
})

test('a refusal that names no field of the form is shown as a message', async () => {
  const { editor, server, type } = open()
  const { result: notices } = renderHook(useNotices)
  const error = { message: 'Vergeben', code: 'BzObject_NumberAlreadyExist' }
  server.answers.push({ failed: { error: new Error('Nein'), errors: [error] } })
  type({ title: 'Neu' })
  await act(() => editor.save())
  expect(notices.current.map(({ text }) => text)).toEqual([expect.stringContaining('Nummer existiert bereits')])
})

test('a change whose answer was lost no longer waits when the stored record arrives with it', async () => {
  const { editor, type, server } = open()
  const { result } = renderHook(() => useSyncExternalStore(editor.subscribe, editor.isUnanswered))
  server.answers = [lost]
  type({ title: 'Neu' })
  await act(() => editor.saveTyped())
  expect(result.current).toBe(true)
  editor.follow({ ...record, title: 'Neu' })
  await act(() => editor.retry())
  await act(() => editor.saveTyped())
  expect(result.current).toBe(false)
})

test('an unanswered change of several records does not replace that of a colleague in one of them', async () => {
  const { type, editor, server, seen, marks } = open({ title: 'Alt', note: 'Text' })
  server.answers = [lost]
  type({ title: 'Neu' })
  await editor.saveTyped()
  editor.follow({ title: undefined, note: 'Text' })
  await editor.retry()
  expect([seen.sent, marks()]).toEqual([[{ title: 'Neu' }], { title: changed }])
})
