import { act, fireEvent, render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { type ReactNode, useEffect } from 'react'
import { FormProvider, useForm, useFormContext } from 'react-hook-form'
import { afterEach, expect, test, vi } from 'vitest'
import { ObjectLockScope } from '../../data/locks.tsx'
import { dayOf } from '../../i18n/dates.ts'
import { t } from '../../i18n/texts.ts'
import { MaskTab } from '../frame/MaskTab.tsx'
import { countErrors, MaskTabContext } from '../frame/MaskTabContext.tsx'
import { MaskTabPanel } from '../frame/MaskTabPanel.tsx'
import { MaskTabs } from '../frame/MaskTabs.tsx'
import { MaskContextProvider, MaskRightsContext } from '../mask.tsx'
import { useFieldChangeEffects } from '../record/fieldEffects.ts'
import type { FormValues } from '../record/values.ts'
import { createRecordEditor } from '../saving/recordEditor.ts'
import { CheckField } from './CheckField.tsx'
import { DateField } from './DateField.tsx'
import { Field } from './Field.tsx'
import { PickerField } from './PickerField.tsx'
import { TitleField } from './TitleField.tsx'
import { topicInTitle } from './topicMarks.ts'

afterEach(() => void vi.useRealTimers())

let form: ReturnType<typeof useForm<FormValues>>

interface TestFormProps {
  values: FormValues
  schema?: object
  idLinks?: object
  children: ReactNode
}

function TestForm({ values, children, ...context }: TestFormProps) {
  const own = useForm<FormValues>({ defaultValues: values, context, mode: 'onChange' })
  useEffect(() => {
    form = own
  })
  return <FormProvider {...own}>{children}</FormProvider>
}
const type = (label: RegExp | string, value: string) =>
  fireEvent.change(screen.getByLabelText(label), { target: { value } })

function Titled() {
  useFieldChangeEffects({ topicMarkList: topicInTitle }, useFormContext())
  return <TitleField name="title" label="COMMON.TITLE" />
}

test.each([
  ['a topic alone is replaced', ['topic', 'Rückruf'], 'Rückruf'],
  ['a typed title stays, even if it is the name of the topic', ['Angebot', 'topic', ' Müller'], 'Angebot Müller'],
  [
    'a topic that arrives while the user types stays',
    ['Rück', { late: 'topic' }, 'ruf heute'],
    'Rückruf heute | Angebot',
  ],
  ['a topic that arrives before the user types stays', ['', { late: 'topic' }, 'Rückruf'], 'Rückruf | Angebot'],
  [
    'a topic does not enter the title while the user looks into another window',
    ['', { late: 'topic' }, 'window', 'Rückruf'],
    'Rückruf | Angebot',
  ],
  ['a removed topic does not return', ['Rückruf', 'topic', '{Backspace>10/}', ' heute'], 'Rückruf heute'],
])('%s', async (_, steps, expected) => {
  const user = userEvent.setup()
  render(
    <TestForm values={{ title: '', topicMarkList: [] }}>
      <Titled />
    </TestForm>,
  )
  const field = screen.getByLabelText<HTMLInputElement>('Titel')
  const choose = () =>
    act(() =>
      form.register('topicMarkList').onChange({
        type: 'change',
        target: { name: 'topicMarkList', value: [{ name: '2 Angebot' }] },
      }),
    )
  for (const step of steps) {
    if (typeof step === 'object') await choose()
    else if (step === 'window') {
      vi.spyOn(document, 'hasFocus').mockReturnValueOnce(false)
      fireEvent.focusOut(field)
      fireEvent.focusIn(field)
    } else if (step === 'topic') {
      act(() => field.blur())
      await choose()
    } else {
      if (document.activeElement !== field) await user.click(field)
      if (step) await user.keyboard(step)
    }
  }
  await user.tab()
  expect([field.value, form.getValues('title')]).toEqual([expected, expected])
})

test('typing in a form with 150 fields redraws one field', () => {
  const names = Array.from({ length: 150 }, (_, index) => `text${index}`)
  const draws: string[] = []
  render(
    <TestForm values={Object.fromEntries(names.map((name) => [name, name]))}>
      {names.map((name) => (
        <Field
          key={name}
          name={name}
          label={'COMMON.NAME'}
          aria-label={name}
          format={(text) => {
            draws.push(name)
            return text
          }}
        />
      ))}
    </TestForm>,
  )
  draws.length = 0
  const field = screen.getByDisplayValue('text77')
  fireEvent.change(field, { target: { value: 'typed' } })
  expect(new Set(draws)).toEqual(new Set(['text77']))
  expect(form.getValues('text77')).toBe('typed')
})

test('a field shows the rules of the schema and the errors of the form', async () => {
  const schema = { required: ['name'], properties: { address: { required: ['city'], properties: {} } } }
  render(
    <TestForm values={{ name: 'A', address: { city: 'B' }, note: null }} schema={schema}>
      <Field name="name" label="COMMON.NAME" />
      <Field name="address.city" label="COMMON.CITY" />
      <Field name="note" label="COMMON.NOTE" />
    </TestForm>,
  )
  expect(screen.getByLabelText(/Name/)).toHaveProperty('ariaRequired', 'true')
  expect(screen.getByLabelText(/Ort/).getAttribute('aria-required')).toBe('true')
  expect(screen.getByLabelText('Notiz').getAttribute('aria-required')).toBeNull()
  act(() => form.setError('name', { message: 'So nicht' }))
  expect(await screen.findByText('So nicht')).toBeTruthy()

  type('Notiz', 'x')
  type('Notiz', '')
  expect(form.getValues('note'), 'never filled, and empty again').toBeNull()
})

test('the blank that a phone adds to a word is only stored in long texts', () => {
  render(
    <TestForm values={{ name: '', note: '' }}>
      <Field name="name" label="COMMON.NAME" />
      <Field name="note" label="COMMON.NOTE" multiline />
    </TestForm>,
  )
  for (const label of ['Name', 'Notiz']) {
    type(label, 'Neu ')
    fireEvent.blur(screen.getByLabelText(label))
  }
  expect(form.getValues()).toEqual({ name: 'Neu', note: 'Neu ' })
})

test('an emptied date is null, because the server refuses an empty text', () => {
  render(
    <TestForm values={{ endDate: '2026-12-24T00:00:00.000+01:00' }}>
      <DateField name="endDate" label="INPUTS.DUE" />
    </TestForm>,
  )
  fireEvent.click(screen.getByRole('button', { name: t('COMMON.CLEAR') }))
  expect(form.getValues()).toEqual({ endDate: null })
})

test.each([
  ['2027-01-11', '30.9.', '2027-09-30'],
  ['2027-02-01', '31.1.', '2028-01-31'],
  ['2026-01-05', '31.1.', '2027-01-31'],
  [null, '30.9.', '2026-09-30'],
  ['2027-01-12', '30.9.', '2027-09-30', 'movesStart'],
  ['2027-01-11', '8.1.', '2027-01-08', 'movesStart'],
  ['2027-03-01', '15.1.', '2027-01-15', 'movesStart'],
  ['2027-06-01', '1.10.', '2027-10-01', 'movesStart'],
  ['2027-10-01', '5.10.', '2027-10-05', 'movesStart'],
  ['2028-01-05', '8.1.', '2028-01-08', 'movesStart'],
  [null, '30.9.', '2026-09-30', 'movesStart'],
])('after the start %s, the end "%s" is on %s', async (start, typed, end, movesStart?: string) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-25') })
  render(
    <TestForm values={{ date: start, endDate: null }}>
      <DateField name="endDate" start="date" movesStart={!!movesStart} label="INPUTS.DUE" />
    </TestForm>,
  )
  const user = userEvent.setup()
  await user.tab()
  await user.keyboard(typed)
  await user.tab()
  expect(dayOf(form.getValues('endDate'))).toBe(end)
})

test('a picked record is required if the schema requires its id', async () => {
  render(
    <TestForm
      values={{ status: null }}
      schema={{ required: ['statusId'], properties: {} }}
      idLinks={{ status: { to: 'statusId' } }}
    >
      <PickerField name="status" label="INPUTS.STATUS" picker={<i />} />
    </TestForm>,
  )
  expect(screen.getByText('*')).toBeTruthy()
  act(() => form.setError('statusId', { message: 'Fehlt' }))
  expect(await screen.findByText('Fehlt')).toBeTruthy()
  act(() => form.clearErrors('statusId'))
  expect(screen.queryByText('Fehlt')).toBeNull()
})

test.each([
  ['free', {}, {}, false],
  ['locked by a colleague', { locked: true }, {}, true],
  ['without the right to change it', {}, { update: false }, true],
])('fields are disabled in a record %s', (_, lock, rights, disabled) => {
  const mask = { mode: 'edit', isEditMode: true, isCreateMode: false, wip: false, params: {} } as const
  const all = { create: true, read: true, update: true, delete: true }
  const unheld = { locked: false, user: null }
  const free = { ...unheld, loading: false, lock: () => {}, unlock: () => {}, known: async () => unheld }
  render(
    <MaskContextProvider value={mask}>
      <MaskRightsContext value={{ ...all, ...rights }}>
        <ObjectLockScope value={{ ...free, ...lock }}>
          <TestForm values={{ name: 'A', hide: false }}>
            <Field name="name" label="COMMON.NAME" />
            <CheckField name="hide" label="COMMON.NOTE" disabled={false} />
          </TestForm>
        </ObjectLockScope>
      </MaskRightsContext>
    </MaskContextProvider>,
  )
  expect(screen.getByLabelText<HTMLInputElement>('Name').disabled).toBe(disabled)
  expect(screen.getByLabelText<HTMLInputElement>('Notiz').disabled, 'decided by the form').toBe(false)
})

test('a newer record only changes fields that the user has not changed', () => {
  const before = { id: 1, street: 'A 1', city: 'Köln', phone: '1', _customFields: { f1: 'x', f2: 'y' } }
  render(
    <TestForm values={before}>
      <Field name="street" label="COMMON.STREET" />
      <Field name="city" label="COMMON.CITY" />
      <Field name="_customFields.f1" label="COMMON.NAME" />
    </TestForm>,
  )
  type('Straße', 'Meine 1')
  type('Name', 'meins')
  const next = { ...before, street: 'Deine 2', city: 'Trier', phone: '2', _customFields: { f1: 'x', f2: 'neu' } }
  const editor = createRecordEditor(before, form, () => expect.fail('nothing is saved'))
  act(() => editor.follow(next))
  expect(editor.getState().contested).toEqual(['street'])
  const kept = { ...next, street: 'Meine 1', _customFields: { f1: 'meins', f2: 'neu' } }
  expect(form.getValues()).toEqual(kept)
  expect(screen.getByLabelText<HTMLInputElement>('Ort').value).toBe('Trier')
  expect(form.getFieldState('city').isDirty).toBe(false)
  expect(form.getFieldState('street').isDirty).toBe(true)
})

test('errors count for the tab of their field, otherwise for the first tab or that of the custom fields', async () => {
  const error = { type: 'required', message: '' }
  const errors = { a: error, b: { id: error }, c: error, _customFields: { f1: error } } as never
  expect(countErrors(errors, { erp: ['a', 'b.id', 'b.id'] }, 'general')).toEqual({ erp: 2, general: 1, individual: 1 })
  expect(countErrors({ a: error }, { erp: ['a'], paper: ['a'] }, 'erp', 'paper'), 'on both').toEqual({ paper: 1 })
  expect(countErrors({ rows: [error, { a: error, b: error }] } as never, { erp: ['rows'] }, 'erp')).toEqual({ erp: 2 })

  render(
    <TestForm values={{ name: '', number: '' }}>
      <MaskTabContext defaultValue="general">
        <MaskTabs>
          <MaskTab value="general" label="Allgemein" />
          <MaskTab value="erp" label="ERP" />
        </MaskTabs>
        <MaskTabPanel value="general">
          <Field name="name" label="COMMON.NAME" />
        </MaskTabPanel>
        <MaskTabPanel value="erp">
          <Field name="number" label="COMMON.NUMBER" />
        </MaskTabPanel>
      </MaskTabContext>
    </TestForm>,
  )
  const tab = (name: RegExp) => screen.getByRole('tab', { name })
  act(() => {
    form.setError('name', error)
    form.setError('number', error)
  })
  await waitFor(() => expect(tab(/ERP/).textContent, 'before the tab is opened').toBe('ERP1'))
  expect(tab(/Allgemein/).textContent).toBe('Allgemein1')
  expect(screen.getByRole('tabpanel', { name: /Allgemein/ }), 'is named after its tab').toBeTruthy()
  act(() => form.clearErrors())
  expect(tab(/ERP/).textContent).toBe('ERP')
  // The tab is already rendered, but has never been open.
  act(() => form.setValue('number', '7'))
  fireEvent.click(tab(/ERP/))
  expect(screen.getByLabelText<HTMLInputElement>('Nummer').value).toBe('7')
})
