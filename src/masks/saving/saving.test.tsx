import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { FormProvider, useForm } from 'react-hook-form'
import { expect, test } from 'vitest'
import { AttachmentsContext } from '../../data/files.tsx'
import { useJsonSchemaResolver } from '../../data/jsonSchemaValidation.ts'
import { ObjectLockScope } from '../../data/locks.tsx'
import { Field } from '../fields/Field.tsx'
import { MaskSubmitButton } from '../frame/MaskSubmitButton.tsx'
import { MaskContextProvider, MaskRightsContext } from '../mask.tsx'
import type { FormValues } from '../record/values.ts'

const all = { create: true, read: true, update: true, delete: true }
const free = {
  loading: false,
  locked: false,
  user: null,
  lock: () => {},
  unlock: () => {},
  known: async () => ({ locked: false, user: null }),
}

const schema = { type: 'object', required: ['name'], properties: { name: { type: 'string', minLength: 1 } } }

interface Situation {
  mode?: 'create' | 'edit'
  wip?: boolean
  typed?: string
  locked?: boolean
  rights?: Partial<typeof all>
  files?: { currentUploadingFiles?: number; fileListDirty?: boolean }
  disabled?: boolean
}

function Save({ mode = 'edit', wip = false, locked = false, rights, files, disabled }: Situation) {
  const form = useForm<FormValues>({
    defaultValues: { name: 'A' },
    mode: 'onChange',
    resolver: useJsonSchemaResolver(schema),
  })
  const mask = { mode, isEditMode: mode === 'edit', isCreateMode: mode === 'create', wip, params: {} } as const
  return (
    <MaskContextProvider value={mask}>
      <MaskRightsContext value={{ ...all, ...rights }}>
        <ObjectLockScope value={{ ...free, locked }}>
          <AttachmentsContext value={(files ?? null) as never}>
            <FormProvider {...form}>
              <Field name="name" label="COMMON.NAME" disabled={false} />
              <MaskSubmitButton disabled={disabled} />
            </FormProvider>
          </AttachmentsContext>
        </ObjectLockScope>
      </MaskRightsContext>
    </MaskContextProvider>
  )
}

test.each<[string, Situation, boolean]>([
  ['an unchanged record', {}, false],
  ['a changed record', { typed: 'B' }, true],
  ['a changed record with an error', { typed: '' }, false],
  ['a new record without changes', { mode: 'create' }, true],
  ['a new record with an error, which the save will show', { mode: 'create', typed: '' }, true],
  ['a record with only a changed file', { files: { fileListDirty: true } }, true],
  ['a record with an unfinished upload', { typed: 'B', files: { currentUploadingFiles: 1 } }, false],
  ['a new record with an unfinished upload', { mode: 'create', files: { currentUploadingFiles: 1 } }, false],
  [
    'a record that a colleague is editing, even if the form enables the button',
    { typed: 'B', locked: true, disabled: false },
    false,
  ],
  ['a record without the right to change it', { typed: 'B', rights: { update: false } }, false],
  ['a new record without the right to change existing ones', { mode: 'create', rights: { update: false } }, true],
  ['a form that is under construction', { typed: 'B', wip: true }, false],
])('save button of %s', async (_, { typed, ...situation }, possible) => {
  render(<Save {...situation} />)
  if (typed !== undefined) {
    fireEvent.change(screen.getByLabelText('Name'), { target: { value: typed } })
    if (!typed) await screen.findByText('Dieses Feld ist erforderlich')
  }
  await waitFor(() => expect(screen.getByRole<HTMLButtonElement>('button').disabled).toBe(!possible))
})
