import { useMemo } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { defineForm } from '../../masks/record/form.ts'
import { useFormEvents } from '../../masks/saving/useFormEvents.ts'
import { applyInlineStyles } from '../../ui/richText/emailHtml.ts'
import { webPicturesIn } from '../../ui/richText/webPictures.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { BodyField } from './BodyField.tsx'

const fields = { id: null, name: null, body: null } as const
const { Field } = fieldsOf(fields)

function GeneralTab() {
  const { id, data } = useMask()
  const { baseUrl = '' } = useUser() ?? {}
  const { value: own } = useSetting(SettingsCatalogue.lastUsedEmailSignature())
  // A colleague's signature can contain anything that was pasted into it.
  const ownBody = own && String(own.id) === String(id) ? (data?.body ?? '') : ''
  const ownPictures = useMemo(() => webPicturesIn(ownBody, baseUrl), [ownBody, baseUrl])
  return (
    <FormSection title="COMMON.DESCRIPTION">
      <Field name="name" label="COMMON.NAME" layout="wide" />
      <BodyField name="body" ownPictures={ownPictures} />
    </FormSection>
  )
}

const signatureForm = defineForm({
  entity: 'eMailSignature',
  fields,
  // Inline styles make it look the same in every mail.
  input: ({ body, ...input }) => (body === undefined ? input : { ...input, body: applyInlineStyles(body) }),
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: GeneralTab }],
})

export const EmailSignatureMask = (props: MaskProps) => (
  <DefinedMask form={signatureForm} {...useFormEvents('EMailSignature', props)} />
)
