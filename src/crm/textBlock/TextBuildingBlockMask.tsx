/*
 * Defines the form for text building blocks, with a name and a multiline text on a single tab. The
 * same `fields` object types the inputs and tells the form which data belongs to the record.
 */
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { defineForm } from '../../masks/record/form.ts'
import { useFormEvents } from '../../masks/saving/useFormEvents.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'

const fields = { id: null, name: null, text: null } as const
const { Field } = fieldsOf(fields)

const GeneralTab = () => (
  <FormSection title="COMMON.DESCRIPTION">
    <Field name="name" label="COMMON.NAME" layout="full" />
    <Field name="text" label="INPUTS.TEXT" layout="full" multiline minRows={14} />
  </FormSection>
)

/**
 * Built once at module level, so every render of the mask passes the same definition to
 * DefinedMask.
 */
const textBuildingBlockForm = defineForm({
  entity: 'textBuildingBlock',
  startsIn: 'name',
  fields,
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: GeneralTab }],
})

/** The form of a text module, which users insert into emails and documents. */
export const TextBuildingBlockMask = (props: MaskProps) => (
  <DefinedMask form={textBuildingBlockForm} {...useFormEvents('TextBuildingBlock', props)} />
)
