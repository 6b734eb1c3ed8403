/*
 * Renders the HTML of an email template or signature in a mail frame. The entity picks the field
 * shape, and Text joins the bodies it finds in the form.
 */
import { useWatch } from 'react-hook-form'
import { useSignaturePictures } from '../masks/email/useSignaturePictures.ts'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { MailFrame } from '../ui/mail/MailFrame.tsx'
import type { PreviewProps } from '../ui/screens/screens.tsx'

const ofSignature = { id: null, name: null, body: null } as const
const ofTemplate = { ...ofSignature, signature: { id: null, body: null } } as const

/** An email template with its signature, or only a signature. */
export const MailTextPreview = (props: PreviewProps) => (
  <PreviewForm
    {...props}
    showsOne
    fields={props.entity === 'eMailTemplate' ? ofTemplate : ofSignature}
    title="name"
    isTitleFixed
  >
    <Text />
  </PreviewForm>
)

function Text() {
  const { id, body, signature } = useWatch()
  // Without a linked signature, the record's own id and body are used.
  const ownPictures = useSignaturePictures(signature ?? { id, body })
  const html = [body, signature?.body].filter(Boolean).join('')
  // The key gives another record a fresh frame.
  return <MailFrame key={id} showsTextmarks html={html} ownPictures={ownPictures} />
}
