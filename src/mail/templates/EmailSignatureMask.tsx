/*
 * Defines the form for a mail signature, which has just a name and an HTML body on a single tab.
 * The field list drives both the typed `Field` and the form definition, and the body passes
 * through a style conversion on its way to the save.
 */
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { useSignaturePictures } from '../../masks/email/useSignaturePictures.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { defineForm } from '../../masks/record/form.ts'
import { useFormEvents } from '../../masks/saving/useFormEvents.ts'
import { applyInlineStyles } from '../../ui/richText/emailHtml.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { BodyField } from './BodyField.tsx'

const fields = { id: null, name: null, body: null } as const
const { Field } = fieldsOf(fields)

function GeneralTab() {
  // The pictures come from the record of the mask, not from the text being edited.
  const ownPictures = useSignaturePictures(useMask().data)
  return (
    <FormSection title="COMMON.DESCRIPTION">
      <Field name="name" label="COMMON.NAME" layout="wide" />
      <BodyField name="body" ownPictures={ownPictures} />
    </FormSection>
  )
}

/**
 * `input` leaves an undefined body out of the conversion and adds no `body` key for it.
 */
const signatureForm = defineForm({
  entity: 'eMailSignature',
  startsIn: 'name',
  fields,
  // Inline styles make it look the same in every mail.
  input: ({ body, ...input }) => (body === undefined ? input : { ...input, body: applyInlineStyles(body) }),
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: GeneralTab }],
})

export const EmailSignatureMask = (props: MaskProps) => (
  <DefinedMask form={signatureForm} {...useFormEvents('EMailSignature', props)} />
)
