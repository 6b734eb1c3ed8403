import { Fragment, useEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { useLanguage } from '../i18n/texts.ts'
import { hasTouchScreen, mergeRefs } from '../lib/dom.ts'
import { createOpenEntries } from '../ui/fields/openEntry.ts'
import { FormForFields } from './fields/binding.tsx'
import { MaskDropZone } from './files/MaskDropZone.tsx'
import { DefinedMaskHeader } from './frame/DefinedMaskHeader.tsx'
import { MaskForm, MaskPanel, MaskScrollArea } from './frame/MaskForm.tsx'
import { MaskTabContext } from './frame/MaskTabContext.tsx'
import { MaskTabPanel } from './frame/MaskTabPanel.tsx'
import { useLastTab } from './frame/useLastTab.ts'
import { useMask } from './mask.tsx'
import { useFieldChangeEffects } from './record/fieldEffects.ts'
import type { FormDefinition, FormSource, NewRecord } from './record/form.ts'
import { effectsOf } from './record/linkedRecords.ts'
import { findTab, useTabs } from './record/standardTabs.ts'
import { changesOf, type FormValues } from './record/values.ts'
import type { RecordEditor } from './saving/recordEditor.ts'
import { DraftDirtyContext } from './saving/useIsDirty.ts'
import { RecordEditorContext } from './saving/useRecordEditor.ts'
import { useRelatedErrors } from './saving/useRelatedErrors.ts'
import { useSaveForm } from './saving/useSaveForm.ts'
import { UnsavedChangesGuard } from './saving/useUnsavedChangesGuard.tsx'
import { useFormDraft } from './useFormDraft.ts'
import { useMaskForm } from './useMaskForm.ts'

interface Props {
  form: FormDefinition
  data: FormValues
  source: FormSource
  created: NewRecord
  openTab?: string
  onCreated: (record: FormValues) => void
  onAfterSave?: (record: FormValues) => void
}

/** The form of a loaded record. It must not subscribe to values, because every keystroke would redraw all fields. */
export function OpenForm({ form: definition, data, source, created, openTab, onCreated, onAfterSave }: Props) {
  const mask = useMask()
  const { form, schema, findInvalid } = useMaskForm(definition, data)
  const element = useRef<HTMLFormElement>(null)
  const [openEntries] = useState(createOpenEntries)
  const startsIn = mask.isCreateMode ? definition.startsIn : undefined
  const ref = useMemo(() => mergeRefs(element, (form) => focusField(form, startsIn)), [startsIn])
  const [effects] = useState(() => effectsOf(definition))
  const editor = useSaveForm({
    definition,
    form,
    isSchemaComing: schema === undefined,
    data,
    source,
    created,
    effects,
    openEntries,
    onCreated,
    onAfterSave,
    onNotSaved: () => element.current && showFirstError(element.current),
  })
  const { draft } = source
  const hasInvalid = useFormDraft({ form, findInvalid, data, draft })
  const contested = useSyncExternalStore(editor.subscribe, () => editor.getState().contested)
  useFieldChangeEffects(effects, form, openEntries)
  useFreshErrors(form, editor, schema)
  useRelatedErrors(form)

  const hasCustomFields = !!mask.customFields?.length
  const { tabs, firstTab } = useTabs(definition, hasCustomFields)
  const [lastTab, rememberTab] = useLastTab()
  const wanted = findTab(tabs, lastTab, openTab, mask.params.tab)
  const { Frame = Fragment } = definition
  // Memoised, so that new data only redraws the fields that it changes.
  const panels = useMemo(
    () =>
      tabs.map(({ value, content: Content }) => (
        <MaskTabPanel key={value} value={value}>
          <MaskPanel>{Content && <Content />}</MaskPanel>
        </MaskTabPanel>
      )),
    [tabs],
  )
  return (
    <FormForFields form={form} schema={schema}>
      <DraftDirtyContext value={draft && (draft.isDirty || hasInvalid)}>
        <RecordEditorContext value={editor}>
          <MaskForm ref={ref} openEntries={openEntries} isNew={mask.isCreateMode} onSubmit={() => void editor.save()}>
            <MaskTabContext tabs={tabs} defaultValue={wanted ?? firstTab} onChange={rememberTab}>
              <UnsavedChangesGuard onDiscard={editor.giveUp} />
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
            </MaskTabContext>
          </MaskForm>
        </RecordEditorContext>
      </DraftDirtyContext>
    </FormForFields>
  )
}

function focusField(form: HTMLFormElement | null, name = '') {
  // A field may have focused itself.
  if (hasTouchScreen() || form?.contains(document.activeElement)) return
  form?.querySelector<HTMLElement>(`[role=tabpanel]:not([hidden]) [name="${name}"]`)?.focus({ preventScroll: true })
}

const MARKED = ':is([aria-invalid=true], [data-problem])'

/** Scrolls to the first field or row with an error, on the open tab or else on the first that has one. */
function showFirstError(form: HTMLFormElement) {
  // The message is rendered with the next frame.
  requestAnimationFrame(() => {
    const tabs = [...form.querySelectorAll<HTMLElement>('[role=tab]')].filter(
      (tab) => tab.matches('[data-invalid]') || form.querySelector(`[aria-labelledby="${tab.id}"] ${MARKED}`),
    )
    if (!tabs.some((tab) => tab.ariaSelected === 'true')) tabs[0]?.click()
    requestAnimationFrame(() =>
      form.querySelector(`[role=tabpanel]:not([hidden]) ${MARKED}`)?.scrollIntoView({ block: 'nearest' }),
    )
  })
}

type Form = UseFormReturn<FormValues>

/** Checks changed and invalid fields again when the schema arrives or the language changes. */
function useFreshErrors({ getErrors, getValues, trigger }: Form, editor: RecordEditor, schema: unknown) {
  const language = useLanguage()
  useEffect(() => {
    const fields = Object.keys({ ...getErrors(), ...changesOf(getValues(), editor.getState().stored) })
    if (fields.length) void trigger(fields)
  }, [language, schema, getErrors, getValues, trigger, editor])
}
