import {
  type FormEvent,
  Fragment,
  type RefObject,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { useLanguage } from '../i18n/texts.ts'
import { isEqual } from '../lib/equal.ts'
import { FormForFields } from './fields/binding.tsx'
import { toServerCustomFields } from './fields/customFields.ts'
import { MaskDropZone } from './files/MaskDropZone.tsx'
import { DefinedMaskHeader } from './frame/DefinedMaskHeader.tsx'
import { MaskForm, MaskPanel, MaskScrollArea } from './frame/MaskForm.tsx'
import { MaskTabContext } from './frame/MaskTabContext.tsx'
import { MaskTabPanel } from './frame/MaskTabPanel.tsx'
import { useLastTab } from './frame/useLastTab.ts'
import { useMask } from './mask.tsx'
import { useFieldChangeEffects } from './record/fieldEffects.ts'
import type { FormDefinition, FormSource, WorkingCopy } from './record/form.ts'
import { effectsOf } from './record/linkedRecords.ts'
import { findTab, useTabs } from './record/standardTabs.ts'
import type { NewRecord } from './record/useNewRecord.ts'
import { changedFields, type FormValues } from './record/values.ts'
import { follow } from './saving/follow.ts'
import { CopyDirtyContext } from './saving/useIsDirty.ts'
import { useRelatedErrors } from './saving/useRelatedErrors.ts'
import { SaveFormContext, useSaveForm } from './saving/useSaveForm.ts'
import { UnsavedChangesGuard } from './saving/useUnsavedChangesGuard.tsx'
import { useMaskForm } from './useMaskForm.ts'

interface Props {
  form: FormDefinition
  data: FormValues
  source: FormSource
  created: NewRecord
  openTab?: string
  onCreated: (id: number | string) => void
  onAfterSave?: (record: FormValues) => void
}

/** The form once its record is there. Nothing here may watch a value: a keystroke would draw every field again. */
export function OpenForm({ form: definition, data, source, created, openTab, onCreated, onAfterSave }: Props) {
  const mask = useMask()
  const { form, schema } = useMaskForm(definition, data)
  const { stored, contested, isFollowing } = useFollowing(form, data, source.copy)
  useFieldChangeEffects(effectsOf(definition), form, isFollowing)
  useFreshErrors(form, stored, schema)
  useRelatedErrors(form)
  const { save, discard } = useSaveForm({ definition, form, stored, source, created, onCreated, onAfterSave })

  const hasCustomFields = !!mask.customFields?.length
  const { tabs, firstTab } = useTabs(definition, hasCustomFields)
  const [lastTab, rememberTab] = useLastTab()
  const wanted = findTab(tabs, lastTab, openTab, mask.params.tab)
  const { Frame = Fragment } = definition
  // A new answer of the source draws the fields that it changes, not all.
  const panels = useMemo(
    () =>
      tabs.map(({ value, content: Content }) => (
        <MaskTabPanel key={value} value={value}>
          <MaskPanel>{Content && <Content />}</MaskPanel>
        </MaskTabPanel>
      )),
    [tabs],
  )
  const submit = async ({ currentTarget }: FormEvent<HTMLFormElement>) => {
    if (!(await save())) showFirstError(currentTarget)
  }
  return (
    <FormForFields form={form} schema={schema}>
      <CopyDirtyContext value={source.copy?.isDirty}>
        <SaveFormContext value={save}>
          <MaskTabContext tabs={tabs} defaultValue={wanted ?? firstTab} onChange={rememberTab}>
            <UnsavedChangesGuard onDiscard={discard} />
            <MaskForm ref={mask.isCreateMode ? focusFirstField : undefined} onSubmit={submit}>
              <MaskDropZone
                tabs={tabs}
                maxFiles={definition.maxFiles}
                disabled={definition.takesFiles?.(data) === false || undefined}
              >
                <DefinedMaskHeader form={definition} tabs={tabs} source={source} contested={contested} />
                <Frame>
                  <MaskScrollArea>{panels}</MaskScrollArea>
                </Frame>
              </MaskDropZone>
            </MaskForm>
          </MaskTabContext>
        </SaveFormContext>
      </CopyDirtyContext>
    </FormForFields>
  )
}

/** Who opens a new form wants to type what is missing. On a touch screen that would bring up the keyboard over half of the form. */
function focusFirstField(form: HTMLFormElement | null) {
  // A field may have taken the focus itself.
  if (matchMedia('(pointer: coarse)').matches || form?.contains(document.activeElement)) return
  const typed = ':is(input, textarea):not(:disabled, [hidden], [readonly], [type=radio], [type=checkbox])'
  const fields = [...(form?.querySelectorAll<HTMLInputElement>(`[role=tabpanel]:not([hidden]) ${typed}`) ?? [])]
  const first = fields.find(({ value }) => !value) ?? fields[0]
  first?.focus({ preventScroll: true })
}

/** Who saves at the end of a long tab would otherwise see only that nothing happens. */
function showFirstError(form: HTMLFormElement) {
  // Drawn with the next frame.
  requestAnimationFrame(() =>
    form.querySelector('[role=tabpanel]:not([hidden]) [aria-invalid=true]')?.scrollIntoView({ block: 'nearest' }),
  )
}

type Form = UseFormReturn<FormValues>

/** Takes over what arrives later: defaults that needed an answer, a record that somebody else has changed. */
function useFollowing(form: Form, data: FormValues, copy?: WorkingCopy) {
  const { isEditMode } = useMask()
  const stored = useRef(data)
  const [contested, setContested] = useState<string[]>([])
  const followed = useRef(data)
  const isFollowing = useRef(false)
  const hasCopy = !!copy
  // Later than that somebody could have typed on, and the record that was drawn before would undo it for a moment.
  useLayoutEffect(() => {
    if (followed.current === data) return
    followed.current = data
    if (hasCopy) {
      // It knows all that was typed: whatever differs is what the server made of it.
      isFollowing.current = true
      const values = form.getValues()
      for (const [name, value] of Object.entries(data)) if (!isEqual(values[name], value)) form.setValue(name, value)
      isFollowing.current = false
      return
    }
    const { contested: found, ...next } = follow(form, data, stored.current)
    stored.current = next.stored
    // What a new record begins with may arrive late; nobody else has changed it.
    if (isEditMode) setContested((known) => (isEqual(known, found) ? known : found))
  }, [form, data, hasCopy, isEditMode])

  const tell = useEffectEvent((values: FormValues) => copy?.change(values))
  const { subscribe } = form
  // The fields can be used as soon as there is a copy: what is typed at once must be heard.
  useLayoutEffect(() => {
    if (!hasCopy) return
    return subscribe({
      formState: { values: true },
      callback: ({ name, values }) => {
        const [field, part] = name?.split('.') ?? []
        if (!field || isFollowing.current) return
        const value = values[field]
        // Custom fields change one by one.
        tell(
          field === '_customFields' && part
            ? toServerCustomFields({ _customFields: { [part]: value[part] } })
            : { [field]: value },
        )
      },
    })
  }, [subscribe, hasCopy])
  return { stored, contested, isFollowing }
}

/** What was typed is checked again when the rules arrive or the page changes its language. */
function useFreshErrors({ getErrors, getValues, trigger }: Form, stored: RefObject<FormValues>, schema: object | null) {
  const language = useLanguage()
  useEffect(() => {
    const fields = Object.keys({ ...getErrors(), ...changedFields(getValues(), stored.current) })
    if (fields.length) void trigger(fields)
  }, [language, schema, getErrors, getValues, trigger, stored])
}
