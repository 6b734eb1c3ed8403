import { act, cleanup, fireEvent, render, screen, waitFor, within } from '@testing-library/react'
import { type ReactNode, use, useState } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { JsonSchemaDocument } from '../core/database.ts'
import { AttachmentsContext } from '../data/files.tsx'
import { EntityJsonSchemasProvider } from '../data/jsonSchemas.tsx'
import { startTestSession, type TestSession } from '../data/testSession.tsx'
import { DialogsProvider } from '../ui/layers/dialogs.tsx'
import type { MaskProps } from '../ui/screens/screens.tsx'
import { StackProvider, useStackPlace } from '../ui/stack/StackProvider.tsx'
import { DefinedMask } from './DefinedMask.tsx'
import { fieldsOf } from './record/fieldsOf.ts'
import { defineForm, type FormChange, type FormDefinition } from './record/form.ts'
import { linkPartner, partnerWithContact } from './record/linkedRecords.ts'
import { listChanges } from './record/recordLists.ts'
import type { FormValues } from './record/values.ts'
import { useSave } from './saving/useSaveForm.ts'

let session: TestSession
beforeEach(async () => {
  session = await startTestSession()
  session.sandbox.controls.put('note', { code: 900, titel: 'Alt', notizText: 'Text' })
})
afterEach(async () => {
  cleanup()
  vi.unstubAllGlobals()
  await session.stop()
})

const fields = { id: null, title: null, note: null } as const
const { Field } = fieldsOf(fields)
const OurField = () => <Field name="note" label={{ text: 'Unser Feld' }} />
const GeneralTab = () => (
  <>
    <Field name="title" label="INPUTS.DESCRIPTION" />
    <OurField />
  </>
)
const common = {
  entity: 'note',
  fields,
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: GeneralTab }, 'history'],
} as const satisfies FormDefinition<'note'>

const onAfterSave = vi.fn()
const screenOf = (form: FormDefinition, id: number | 'new' = 900, template?: MaskProps['template']) => (
  <EntityJsonSchemasProvider>
    <DialogsProvider>
      <StackProvider initialView={view}>
        <DefinedMask form={form} entity={form.entity} id={id} template={template} onAfterSave={onAfterSave} />
      </StackProvider>
    </DialogsProvider>
  </EntityJsonSchemasProvider>
)
const open = (...form: Parameters<typeof screenOf>) => {
  onAfterSave.mockClear()
  return render(screenOf(...form), { wrapper: session.wrapper })
}
const view = { view: null }
const title = () => screen.findByLabelText<HTMLInputElement>(/^Bezeichnung/)
const type = async (text: string) => {
  const field = await title()
  // Awaited, because the form can load more code for a changed record.
  await act(async () => fireEvent.change(field, { target: { value: text } }))
}
const saveButton = () => screen.getByRole<HTMLButtonElement>('button', { name: 'Speichern' })
const save = async () => {
  await waitFor(() => expect(saveButton().disabled).toBe(false))
  fireEvent.click(saveButton())
}
const stored = () => session.sandbox.store(1).get('note', 900)!

test('a form shows its title, its fields, its errors, and refusals at the right field', async () => {
  const withContact = { ...fields, contact: { id: null, name: null } } as const
  const { Field: AnyField } = fieldsOf(withContact)
  const WithContact = () => (
    <>
      <GeneralTab />
      <AnyField name="contact.name" label="COMMON.CONTACT" />
    </>
  )
  open(
    defineForm({
      ...common,
      fields: withContact,
      title: ({ title }) => `Notiz: ${title}`,
      read: ({ title, ...note }) => ({ ...note, title: `${title}!` }),
      check: ({ title }) => ({ title: title === 'falsch' && 'So nicht' }),
      fieldOfError: () => 'contact.name' as 'contact',
      tabs: [{ ...common.tabs[0], content: WithContact }],
      Actions: ({ children }) => (
        <>
          <button type="button">Drucken</button>
          {children}
        </>
      ),
    }),
  )
  expect((await title()).value).toBe('Alt!')
  expect(screen.getByRole('heading', { name: /Notiz: Alt!/ })).toBeTruthy()
  expect(screen.getByRole('button', { name: 'Drucken' })).toBeTruthy()
  expect(screen.getByLabelText('Unser Feld')).toBeTruthy()

  await type('falsch')
  expect(await screen.findByText('So nicht')).toBeTruthy()
  await type('richtig')
  session.sandbox.controls.fault({ on: 'upsertNotiz', code: 'BzObject_NumberAlreadyExist' })
  const log = vi.spyOn(console, 'error').mockReturnValue()
  await save()
  await waitFor(() => expect(screen.getByLabelText('Kontakt').getAttribute('aria-invalid')).toBe('true'))
  expect(log).toHaveBeenCalledExactlyOnceWith('[GraphQL error]:', expect.anything())
  await save()
  await waitFor(() => expect(onAfterSave).toHaveBeenCalled())
  expect(stored().titel).toBe('richtig')
})

test('an action that has to save an invalid form first leads to the error on another tab', async () => {
  const Print = () => {
    const save = useSave()
    return (
      <button type="button" onClick={() => void save({ stay: true })}>
        Drucken
      </button>
    )
  }
  open(
    defineForm({
      ...common,
      tabs: [common.tabs[0], { value: 'more', label: 'MASK.MORE', content: Print }],
      check: ({ title }) => ({ title: title === 'falsch' && 'So nicht' }),
    }),
  )
  await type('falsch')
  const tab = (name: RegExp) => screen.getByRole('tab', { name })
  fireEvent.click(tab(/Mehr/))
  fireEvent.click(screen.getByText('Drucken'))
  await waitFor(() => expect(tab(/Allgemein/).getAttribute('aria-selected')).toBe('true'))
})

test('a text that is no value counts at its tab and stops the save, which leads to its field', async () => {
  const { NumberField } = fieldsOf({ ...fields, number: null })
  const More = () => <NumberField name="number" label={{ text: 'Tage' }} />
  open(defineForm({ ...common, tabs: [common.tabs[0], { value: 'more', label: 'MASK.MORE', content: More }] }))
  await type('richtig')
  const tab = (name: RegExp) => screen.getByRole('tab', { name })
  fireEvent.click(tab(/Mehr/))
  const days = screen.getByLabelText('Tage')
  fireEvent.focus(days)
  fireEvent.change(days, { target: { value: 'drei' } })
  fireEvent.blur(days)
  fireEvent.click(tab(/Allgemein/))
  await waitFor(() => expect(tab(/Mehr/).textContent).toBe('Mehr1'))
  const show = vi.spyOn(Element.prototype, 'scrollIntoView')
  await save()
  await waitFor(() => expect(show.mock.contexts).toContain(days))
  expect([onAfterSave.mock.calls, stored().titel]).toEqual([[], 'Alt'])
  show.mockRestore()
})

test('a reopened record immediately shows its last saved values', async () => {
  const form = defineForm(common)
  const { rerender } = open(form)
  await type('Neu')
  await save()
  await waitFor(() => expect(onAfterSave).toHaveBeenCalled())
  rerender(null)
  session.sandbox.controls.fault({ on: 'getNotizen', delay: 3000 })
  await act(async () => rerender(screenOf(form)))
  expect((await title()).value).toBe('Neu')
})

test('an invalid field that the form does not show allows saving, unless the user has to know about it', async () => {
  const onlyNote = {
    ...common,
    tabs: [{ value: 'general', label: 'MASK.GENERAL', content: OurField }],
  } as const satisfies FormDefinition<'note'>
  const rules = { required: ['Ort'], properties: { Titel: { type: 'string', maxLength: 2 } } }
  const document = { objectType: 'NOTIZ', jsonSchema: JSON.stringify(rules) } as JsonSchemaDocument
  await session.db.tenantCollection(1, 'jsonschema').upsert([document])
  const typeNote = async (text: string) =>
    fireEvent.change(await screen.findByLabelText('Unser Feld'), { target: { value: text } })

  const { unmount } = open(defineForm(onlyNote))
  await typeNote('Mehr')
  await save()
  await waitFor(() => expect(onAfterSave).toHaveBeenCalled())
  expect(stored().notizText).toBe('Mehr')
  unmount()

  open(defineForm({ ...onlyNote, check: ({ title }) => ({ title: title === 'Alt' && 'Zu alt' }) }))
  await typeNote('Viel mehr')
  await save()
  expect(await screen.findByText('Titel: Zu alt')).toBeTruthy()
  expect(onAfterSave).not.toHaveBeenCalled()
})

test('an error disappears when another field corrects its cause', async () => {
  const check: FormDefinition<'note'>['check'] = ({ title, note }) => ({
    note: title === 'erledigt' && note === 'Text' && 'Was kam heraus?',
  })
  open(defineForm({ ...common, check }))
  await title()
  await type('erledigt')
  await save()
  expect(await screen.findByText('Was kam heraus?')).toBeTruthy()
  expect(saveButton().disabled).toBe(true)
  await type('offen')
  await save()
  await waitFor(() => expect(onAfterSave).toHaveBeenCalled())
})

test('the user can type before the server has answered about the lock, and the save waits for the answer', async () => {
  session.sandbox.controls.lock('NOTIZ', '900')
  // Long enough for a busy machine to type and save in the meantime.
  session.sandbox.controls.fault({ on: 'setObjectLock', delay: 3000, times: 9 })
  open(defineForm(common))
  await type('Neu')
  await save()
  await waitFor(() => expect(saveButton().ariaBusy).toBe('true'))
  expect(await screen.findByText('Bearbeitung nicht möglich', undefined, { timeout: 8000 })).toBeTruthy()
  await waitFor(() => expect(saveButton().ariaBusy).toBe('false'))
  expect(stored().titel).toBe('Alt')
  expect(onAfterSave).not.toHaveBeenCalled()
  expect(await title()).toMatchObject({ value: 'Neu', ariaInvalid: 'true' })
})

test('the form stays open for a date that the user is typing when the save is answered', async () => {
  const withDate = { ...fields, date: null } as const
  const { DateField } = fieldsOf(withDate)
  const WithDate = () => (
    <>
      <GeneralTab />
      <DateField name="date" label={{ text: 'Datum' }} />
    </>
  )
  open(defineForm({ ...common, fields: withDate, tabs: [{ ...common.tabs[0], content: WithDate }] }))
  await type('Neu')
  session.sandbox.controls.fault({ on: 'upsertNotiz', delay: 300 })
  await save()
  const date = screen.getByRole('textbox', { name: 'Datum' })
  act(() => date.focus())
  fireEvent.keyDown(date, { key: '5' })
  await waitFor(() => expect(stored().titel).toBe('Neu'))
  await waitFor(() => expect(saveButton().ariaBusy).not.toBe('true'))
  await act(() => new Promise((answered) => setTimeout(answered, 100)))
  expect(onAfterSave).not.toHaveBeenCalled()
})

test('leaving the form cancels a save that is still waiting for the lock', async () => {
  session.sandbox.controls.fault({ on: 'setObjectLock', delay: 1500 })
  // The lock is released immediately, because the form has closed.
  const held = vi.spyOn(session.sandbox.locks, 'set')
  const form = open(defineForm(common))
  await type('Neu')
  await save()
  await waitFor(() => expect(saveButton().ariaBusy).toBe('true'))
  form.unmount()
  await waitFor(() => expect(held).toHaveBeenCalled(), { timeout: 5000 })
  await new Promise((resolve) => setTimeout(resolve, 300))
  expect(stored().titel).toBe('Alt')
})

test.each([true, false])('a record is locked by users who may change it (%s), but not by others', async (update) => {
  open(defineForm({ ...common, useRights: () => ({ create: true, read: true, update, delete: true }) }))
  await title()
  const holder = () => session.sandbox.locks.holder(1, 'NOTIZ', '900')
  if (update) await waitFor(() => expect(holder()).toBeTruthy())
  else expect(holder()).toBeUndefined()
})

test('a form that stays open after a save continues with the server’s answer: new entries have ids and are sent once', async () => {
  const sent: FormChange[] = []
  const Stay = () => {
    const save = useSave()
    return (
      <button type="button" onClick={() => void save({ stay: true })}>
        Zwischenspeichern
      </button>
    )
  }
  let topics = 100
  open(
    defineForm({
      ...common,
      fields: { ...fields, topicMarkList: [{ id: null, name: null }] },
      effects: { note: (name, _, { values }) => ({ topicMarkList: [...(values.topicMarkList ?? []), { name }] }) },
      useSave: () => async (change) => {
        sent.push(change)
        const topicMarkList = change.values.topicMarkList.map((topic: FormValues) => ({ id: topics++, ...topic }))
        return { saved: { ...change.values, topicMarkList } }
      },
      Frame: ({ children }) => (
        <>
          <Stay />
          {children}
        </>
      ),
    }),
  )
  await title()
  // The first change can load a part of the form.
  const add = (name: string) =>
    act(async () => void fireEvent.change(screen.getByLabelText('Unser Feld'), { target: { value: name } }))
  await add('eins')
  fireEvent.click(screen.getByText('Zwischenspeichern'))
  await waitFor(() => expect(sent).toHaveLength(1))
  await waitFor(() => expect(saveButton().disabled).toBe(true))
  await add('zwei')
  await save()
  await waitFor(() => expect(onAfterSave).toHaveBeenCalled())
  const changes = sent.map(({ values, stored }) => listChanges(values.topicMarkList, stored.topicMarkList)?.changed)
  expect(changes).toEqual([[{ name: 'eins' }], [{ name: 'zwei' }]])
  expect(sent[1]!.values.topicMarkList).toEqual([{ id: 100, name: 'eins' }, { name: 'zwei' }])
})

test('a file that was sent with a save is not sent again with later changes', async () => {
  const sent: [FormValues, number][] = []
  const Tools = ({ children }: { children?: ReactNode }) => {
    const save = useSave()
    const files = use(AttachmentsContext)!
    const file = { id: 'neu', fileName: 'Plan.pdf', type: 'application/pdf', date: '' }
    return (
      <>
        <button type="button" onClick={() => files.setTemporaryFileUploads([file])}>
          {files.fileList.length} Dateien
        </button>
        <button type="button" onClick={() => void save({ stay: true, all: true })}>
          Drucken
        </button>
        {children}
      </>
    )
  }
  open(
    defineForm({
      ...common,
      fields: { ...fields, attachmentList: [{ id: null }] },
      attachments: 'attachmentList',
      Frame: Tools,
      useSave: () => {
        const files = use(AttachmentsContext)!
        return async ({ values }) => {
          sent.push([values, files.temporaryFileUploads.length])
          if (sent.length === 1) await type('Weiter')
          return { saved: values }
        }
      },
    }),
  )
  fireEvent.click(await screen.findByText('0 Dateien'))
  await screen.findByText('1 Dateien')
  fireEvent.click(screen.getByText('Drucken'))
  await waitFor(() => expect(sent).toHaveLength(2))
  expect(sent.map(([{ title }, files]) => [title, files])).toEqual([
    ['Alt', 1],
    ['Weiter', 0],
  ])
})

test("a new record needs its name, and waits for the server's schema before it is saved", async () => {
  const schemas = session.db.tenantCollection(1, 'jsonschema')
  for (const document of await schemas.find()) await schemas.replace(document, undefined)
  open(defineForm(common), 'new')
  expect((await title()).getAttribute('aria-required')).toBe('true')
  await type('Schnell notiert')
  await save()
  await waitFor(() => expect(saveButton().ariaBusy).toBe('true'))
  const rules = { required: [], properties: { Titel: { type: 'string', maxLength: 5 } } }
  await schemas.upsert([{ objectType: 'NOTIZ', jsonSchema: JSON.stringify(rules) } as JsonSchemaDocument])
  expect(await screen.findByText(/länger als 5 Zeichen/)).toBeTruthy()
  await type(' ')
  expect(await screen.findByText('Dieses Feld ist erforderlich')).toBeTruthy()
  expect(onAfterSave).not.toHaveBeenCalled()
})

test('a new record waits for the company that it takes over before it is saved', async () => {
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: true }))
  session.sandbox.controls.fault({ on: 'getKunden', delay: 1500 })
  open(defineForm({ ...common, fields: { ...fields, ...partnerWithContact } }), 'new', { entity: 'customer', id: 3 })
  await type('Schnell notiert')
  await save()
  await waitFor(() => expect(saveButton().ariaBusy).toBe('true'))
  await waitFor(() => expect(onAfterSave).toHaveBeenCalled(), { timeout: 5000 })
  const saved = session.sandbox
    .store(1)
    .all('note')
    .find(({ titel }) => titel === 'Schnell notiert')
  expect(saved).toMatchObject({ sDObjType: 'KUNDE', sDObjMemberCode: 3 })
})

test.each([
  ['during the save', 1000],
  ['before', 0],
])('a new record whose company could not be loaded %s is only saved if the user agrees', async (_, delay) => {
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: true }))
  const failures = vi.spyOn(console, 'error').mockImplementation(() => {})
  session.sandbox.controls.fault({ on: 'getKunden', status: 500, delay })
  open(defineForm({ ...common, fields: { ...fields, ...partnerWithContact } }), 'new', { entity: 'customer', id: 3 })
  await type('Schnell notiert')
  if (!delay) await waitFor(() => expect(failures).toHaveBeenCalled())
  const answer = async (name: string) => {
    await save()
    const question = await screen.findByRole('dialog', { name: /konnte nicht übernommen/ }, { timeout: 5000 })
    fireEvent.click(within(question).getByRole('button', { name }))
  }
  await answer('Abbrechen')
  await waitFor(() => expect(saveButton().ariaBusy).toBe('false'))
  expect(onAfterSave).not.toHaveBeenCalled()
  await answer('Speichern')
  await waitFor(() => expect(onAfterSave).toHaveBeenCalled())
})

test('a new record is stored once although its answer was lost, and contains what was typed afterwards', async () => {
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: true }))
  const { sandbox } = session
  const written = () =>
    sandbox
      .store(1)
      .all('note')
      .filter(({ titel }) => /^Einmal/.test(String(titel)))
  sandbox.controls.fault({ on: 'upsertNotiz', lost: true })
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const confirmCreate = vi.fn(async () => true)
  open(defineForm({ ...common, useConfirmCreate: () => confirmCreate }), 'new')
  await type('Einmal')
  // Waits until the form has read the newest existing record.
  await new Promise((resolve) => setTimeout(resolve, 300))
  await save()
  await waitFor(() => expect(written()).toHaveLength(1))
  await waitFor(() => expect(saveButton().ariaBusy).toBe('false'))
  await type('Einmal notiert')
  await save()
  await waitFor(() => expect(onAfterSave).toHaveBeenCalled())
  expect(written().map(({ titel }) => titel)).toEqual(['Einmal notiert'])
  expect(log).toHaveBeenCalledExactlyOnceWith('[Network error]: ', expect.anything())
  expect(confirmCreate, 'the record exists, so there is nothing to confirm').toHaveBeenCalledOnce()
})

test.each([
  ['arrived', { lost: true }],
  ['did not arrive', { status: 502 }],
])('a file is added once to an existing record if the save %s but was not answered', async (_, fault) => {
  const Files = ({ children }: { children?: ReactNode }) => {
    const files = use(AttachmentsContext)!
    const file = { id: 'neu', fileName: 'Plan.pdf', type: 'application/pdf', date: '' }
    return (
      <>
        <button type="button" onClick={() => files.setTemporaryFileUploads([file])}>
          {files.fileList.length} Dateien
        </button>
        {children}
      </>
    )
  }
  const attachmentList = [{ id: null, fileName: null }] as const
  open(defineForm({ ...common, fields: { ...fields, attachmentList }, attachments: 'attachmentList', Frame: Files }))
  fireEvent.click(await screen.findByText('0 Dateien'))
  await screen.findByText('1 Dateien')
  await type('Mit Plan')
  session.sandbox.controls.fault({ on: 'upsertNotiz', ...fault })
  const log = vi.spyOn(console, 'error').mockReturnValue()
  await save()
  await waitFor(() => expect(saveButton().ariaBusy).toBe('true'))
  await waitFor(() => expect(saveButton().ariaBusy).toBe('false'))
  expect(onAfterSave).not.toHaveBeenCalled()
  expect(log).toHaveBeenCalledExactlyOnceWith('[Network error]: ', expect.anything())
  await save()
  await waitFor(() => expect(onAfterSave).toHaveBeenCalled())
  expect(stored()).toMatchObject({ titel: 'Mit Plan', anhaenge: [{}] })
  expect(stored().anhaenge).toHaveLength(1)
})

test('a late default does not replace the company that the user has chosen, and adds no contact of another one', async () => {
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: true }))
  const late: { arrive?: (values: FormValues) => void } = {}
  let sent: FormValues | undefined
  const { MaskController } = fieldsOf(partnerWithContact)
  const Company = () => (
    <MaskController
      name="businessPartner"
      render={({ field }) => (
        <button type="button" onClick={() => field.onChange(linkPartner({ id: 5, name: 'Gewählt' }))}>
          {field.value?.data.name ?? 'Niemand'}
        </button>
      )}
    />
  )
  open(
    defineForm({
      ...common,
      fields: { ...fields, ...partnerWithContact },
      tabs: [{ ...common.tabs[0], content: Company }],
      useDefaults: () => {
        const [values, arrive] = useState<FormValues>({})
        late.arrive = arrive
        return values
      },
      useSave: () => async (change) => {
        sent = change.values
        return { saved: { id: 901 } }
      },
    }),
    'new',
  )
  fireEvent.click(await screen.findByText('Niemand'))
  await screen.findByText('Gewählt')
  act(() => late.arrive!({ businessPartner: linkPartner({ id: 7 }), contact: { id: 8 }, title: 'Spät' }))
  expect(screen.queryByText(/von jemand anderem/), 'a default is no change by a colleague').toBeNull()
  await save()
  await waitFor(() => expect(sent).toMatchObject({ title: 'Spät', businessPartnerId: 5, contact: null, contactId: 0 }))
})

test('discarding a mail while it is being saved prevents sending, even though the form is still sliding out', async () => {
  const send = vi.fn(async () => true)
  const Actions = () => {
    const save = useSave()
    const { close } = useStackPlace()
    return (
      <>
        <button type="button" onClick={() => void save({ finish: send })}>
          Senden
        </button>
        <button type="button" onClick={() => void close()}>
          Schließen
        </button>
      </>
    )
  }
  let answer = () => {}
  const request = vi.fn(() => new Promise<void>((resolve) => (answer = resolve)))
  const useSending: FormDefinition<'note'>['useSave'] =
    () =>
    async ({ values }) => {
      await request()
      return { saved: values }
    }
  open(defineForm({ ...common, useSave: useSending, Actions }))
  await title()
  fireEvent.click(screen.getByText('Senden'))
  await waitFor(() => expect(request).toHaveBeenCalled())
  fireEvent.click(screen.getByText('Schließen'))
  fireEvent.click(await screen.findByText('Verwerfen'))
  await waitFor(() => expect(screen.queryByText('Verwerfen')).toBeNull())
  answer()
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(send).not.toHaveBeenCalled()
})

test('a draft receives every change, and the server’s updates do not disturb typing', async () => {
  const heard: FormValues[] = []
  open(
    defineForm({
      ...common,
      useSource: () => {
        const [record, setRecord] = useState<FormValues>({ id: 900, title: 'Alt', note: '' })
        return {
          state: 'ready',
          record,
          draft: {
            isDirty: heard.length > 0,
            look: async () => false,
            change: (values) => {
              heard.push(values)
              setRecord((old) => ({ ...old, ...values, title: values.title?.trim() ?? old.title, note: 'vom Server' }))
            },
          },
        }
      },
    }),
  )
  await type('Neu ')
  expect(heard).toEqual([{ title: 'Neu ' }])
  expect((await title()).value).toBe('Neu ')
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>('Unser Feld').value).toBe('vom Server'))
  expect(heard).toHaveLength(1)
  fireEvent.blur(await title())
  await waitFor(async () => expect((await title()).value).toBe('Neu'))
  expect(saveButton().disabled).toBe(false)
})

test('a draft receives an invalid value only when it has become valid, and does not replace it until then', async () => {
  const heard: FormValues[] = []
  const Close = () => {
    const { close } = useStackPlace()
    return (
      <button type="button" onClick={() => void close()}>
        Schließen
      </button>
    )
  }
  open(
    defineForm({
      ...common,
      check: ({ title, note }) => ({ title: title === 'falsch' && note !== 'doch' && 'So nicht' }),
      Actions: Close,
      useSource: () => {
        const [record, setRecord] = useState<FormValues>({ id: 900, title: 'Alt', note: '' })
        const change = (values: FormValues) => {
          heard.push(values)
          setRecord((old) => ({ ...old, ...values }))
        }
        return { state: 'ready', record, draft: { isDirty: heard.length > 0, look: async () => false, change } }
      },
    }),
  )
  const typeNote = (text: string) => fireEvent.change(screen.getByLabelText('Unser Feld'), { target: { value: text } })
  await type('falsch')
  await screen.findByText('So nicht')
  expect(heard).toEqual([])
  // Closing would lose the text, so the user is asked.
  fireEvent.click(screen.getByText('Schließen'))
  fireEvent.click(await screen.findByText('Fortfahren'))

  typeNote('Text')
  await waitFor(() => expect(heard).toEqual([{ note: 'Text' }]))
  expect((await title()).value).toBe('falsch')
  typeNote('doch')
  await waitFor(() => expect(heard.slice(1)).toEqual([{ title: 'falsch' }, { note: 'doch' }]))
})
