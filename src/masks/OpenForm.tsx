import {
  type FormEvent,
  Fragment,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useMemo,
  useSyncExternalStore,
} from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { useLanguage } from '../i18n/texts.ts'
import { isEqual } from '../lib/equal.ts'
import { FormForFields } from './fields/binding.tsx'
import { toServerCustomFields } from './fields/customFields.ts'
import { FormDropZone } from './files/FormDropZone.tsx'
import { FormHeader } from './frame/FormHeader.tsx'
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
import type { RecordEditor } from './saving/recordEditor.ts'
import { CopyDirtyContext } from './saving/useIsDirty.ts'
import { RecordEditorContext } from './saving/useRecordEditor.ts'
import { useRelatedErrors } from './saving/useRelatedErrors.ts'
import { useSaveForm } from './saving/useSaveForm.ts'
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
  const editor = useSaveForm({ definition, form, data, source, created, onCreated, onAfterSave })
  useWorkingCopy(form, data, source.copy)
  const contested = useSyncExternalStore(editor.subscribe, () => editor.getState().contested)
  useFieldChangeEffects(effectsOf(definition), form)
  useFreshErrors(form, editor, schema)
  useRelatedErrors(form)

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
    if (!(await editor.save())) showFirstError(currentTarget)
  }
  return (
    <FormForFields form={form} schema={schema}>
      <CopyDirtyContext value={source.copy?.isDirty}>
        <RecordEditorContext value={editor}>
          <MaskTabContext tabs={tabs} defaultValue={wanted ?? firstTab} onChange={rememberTab}>
            <UnsavedChangesGuard onDiscard={editor.giveUp} />
            <MaskForm ref={mask.isCreateMode ? focusFirstField : undefined} onSubmit={submit}>
              <FormDropZone
                tabs={tabs}
                maxFiles={definition.maxFiles}
                disabled={definition.takesFiles?.(data) === false || undefined}
              >
                <FormHeader form={definition} tabs={tabs} source={source} contested={contested} />
                <Frame>
                  <MaskScrollArea>{panels}</MaskScrollArea>
                </Frame>
              </FormDropZone>
            </MaskForm>
          </MaskTabContext>
        </RecordEditorContext>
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

/** A working copy hears of every change, and knows everything that was typed: what differs is the server's answer to it. */
function useWorkingCopy({ subscribe, getValues, setValues }: Form, data: FormValues, copy?: WorkingCopy) {
  const hasCopy = !!copy
  useLayoutEffect(() => {
    if (!hasCopy) return
    const values = getValues()
    const news = Object.entries(data).filter(([name, value]) => !isEqual(values[name], value))
    if (news.length) setValues(Object.fromEntries(news))
  }, [getValues, setValues, data, hasCopy])

  const tell = useEffectEvent((values: FormValues) => copy?.change(values))
  // The fields can be used as soon as there is a copy: what is typed at once must be heard.
  useLayoutEffect(() => {
    if (!hasCopy) return
    return subscribe({
      formState: { values: true },
      callback: ({ name, values }) => {
        const [field, part] = name?.split('.') ?? []
        if (!field) return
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
}

/** What was typed is checked again when the rules arrive or the page changes its language. */
function useFreshErrors({ getErrors, getValues, trigger }: Form, editor: RecordEditor, schema: object | null) {
  const language = useLanguage()
  useEffect(() => {
    const fields = Object.keys({ ...getErrors(), ...changedFields(getValues(), editor.getState().stored) })
    if (fields.length) void trigger(fields)
  }, [language, schema, getErrors, getValues, trigger, editor])
}
