import { Fragment, type RefObject, useEffect, useRef, useState } from 'react'
import { FormProvider, useForm } from 'react-hook-form'
import { useEntityJsonSchema, useJsonSchemaResolver } from '../data/jsonSchemas.tsx'
import { useLanguage } from '../i18n/texts.ts'
import { useStable } from '../lib/equal.ts'
import { useHistoryStack } from '../ui/stack/StackProvider.tsx'
import { CustomFieldsForm } from './CustomFieldsForm.tsx'
import { FormHeader } from './FormHeader.tsx'
import { idLinkEffects, joinEffects, useFieldChangeEffects } from './fieldEffects.ts'
import { follow } from './follow.ts'
import type { FormDefinition, FormSource, FormTab } from './form.ts'
import { MaskForm, MaskPanel, MaskScrollArea } from './MaskForm.tsx'
import { CUSTOM_FIELDS_TAB, MaskTabContext } from './MaskTabContext.tsx'
import { MaskTabPanel } from './MaskTabPanel.tsx'
import { useMask } from './mask.tsx'
import { SaveFormContext, useSaveForm } from './useSaveForm.ts'
import { UnsavedChangesGuard } from './useUnsavedChangesGuard.tsx'
import { changedFields, type FormValues } from './values.ts'

interface Props {
  form: FormDefinition
  data: FormValues
  source: FormSource
  openTab?: string
  onCreated: (id: number | string) => void
  onAfterSave?: (record: FormValues) => void
}

/** The form once its record is there. Nothing here may watch a value: a keystroke would draw every field again. */
export function OpenForm({ form: definition, data, source, openTab, onCreated, onAfterSave }: Props) {
  const mask = useMask()
  const schema = useEntityJsonSchema(definition.entity)
  const form = useForm<FormValues>({
    defaultValues: data,
    resolver: useJsonSchemaResolver(schema),
    context: { schema },
    mode: 'onChange',
    shouldFocusError: false,
  })
  const { stored, contested } = useFollowing(form, data)
  useFieldChangeEffects(joinEffects(idLinkEffects(definition.idLinks ?? {}), definition.effects ?? {}), form)
  useFreshErrors(form, stored, schema)
  const save = useSaveForm({ definition, form, stored, source, onCreated, onAfterSave })

  const tabs = useTabs(definition)
  const [lastTab, rememberTab] = useLastTab()
  const wanted = [lastTab, openTab, mask.params.tab].find((tab) =>
    tabs.some(({ value, content }) => content && value === tab),
  )
  const { Frame = Fragment } = definition
  return (
    <FormProvider {...form}>
      <SaveFormContext value={save}>
        <MaskTabContext defaultValue={wanted ?? tabs[0]!.value} onChange={rememberTab}>
          <UnsavedChangesGuard />
          <MaskForm onSubmit={() => void save()}>
            <FormHeader form={definition} tabs={tabs} source={source} contested={contested} />
            <Frame>
              <MaskScrollArea>
                {tabs.map(({ value, content: Content }) => (
                  <MaskTabPanel key={value} value={value}>
                    <MaskPanel>{Content && <Content />}</MaskPanel>
                  </MaskTabPanel>
                ))}
              </MaskScrollArea>
            </Frame>
          </MaskForm>
        </MaskTabContext>
      </SaveFormContext>
    </FormProvider>
  )
}

/** Whoever comes back from a later view finds the tab from which he went there. */
function useLastTab() {
  const { entity, id } = useMask()
  const { getCurrentViewState, setCurrentViewState } = useHistoryStack()
  const record = `${entity} ${id}`
  const [last] = useState(() => {
    const last = getCurrentViewState<{ record: string; tab?: string }>('tab')
    return last?.record === record ? last.tab : undefined
  })
  const [tab, remember] = useState(last)
  // A new record gets its id while the tab is open.
  useEffect(() => setCurrentViewState('tab', { record, tab }), [setCurrentViewState, record, tab])
  return [last, remember] as const
}

type Form = ReturnType<typeof useForm<FormValues>>

/** Takes over what arrives later: defaults that needed an answer, a record that somebody else has changed. */
function useFollowing(form: Form, data: FormValues) {
  const stored = useRef(data)
  const [contested, setContested] = useState<string[]>([])
  const followed = useRef(data)
  useEffect(() => {
    if (followed.current === data) return
    followed.current = data
    const { contested: found, ...next } = follow(form, data, stored.current)
    stored.current = next.stored
    setContested(found)
  }, [form, data])
  return { stored, contested }
}

/** What was typed is checked again when the rules arrive or the page changes its language. */
function useFreshErrors({ getErrors, getValues, trigger }: Form, stored: RefObject<FormValues>, schema: object | null) {
  const language = useLanguage()
  useEffect(() => {
    const fields = Object.keys({ ...getErrors(), ...changedFields(getValues(), stored.current) })
    if (fields.length) void trigger(fields)
  }, [language, schema, getErrors, getValues, trigger, stored])
}

function useTabs({ tabs }: FormDefinition): FormTab[] {
  const hasCustomFields = !!useMask().customFields?.length
  return useStable(hasCustomFields ? [...tabs, CUSTOM_FIELDS] : tabs)
}

const CUSTOM_FIELDS: FormTab = { value: CUSTOM_FIELDS_TAB, label: 'MASK.INDIVIDUAL', content: CustomFieldsForm }
