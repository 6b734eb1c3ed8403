import type { ReactNode } from 'react'
import { webAddress } from '../lib/webAddress.ts'
import { InfoCards, InfoField } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { PreviewRichTextInput } from '../masks/preview/PreviewRichTextInput.tsx'
import type { PreviewProps } from '../ui/screens.tsx'
import text from '../ui/text.module.css'
import { PartnerContacts } from './PartnerContacts.tsx'

const fields = {
  id: null,
  name: null,
  number: null,
  phoneNumber: null,
  eMail: null,
  website: null,
  street: null,
  postalCode: null,
  city: null,
  group: { id: null, name: null },
  note: null,
} as const

/** How to reach a customer or supplier, and what one should know before. */
export const BusinessPartnerPreview = (props: PreviewProps) => (
  <PreviewForm {...props} fields={fields} title="name" isTitleFixed>
    <InfoCards>
      <InfoField name="number" label="INPUTS.NUMBER" text={itself} />
      <InfoField name="group" label="FILE_CONTACTS.GROUP" text={(group) => group?.name} />
      <InfoField name="phoneNumber" label="FILE_CONTACTS.PHONE" text={linkTo((number) => `tel:${number}`)} />
      <InfoField
        name="eMail"
        label="INPUTS.EMAIL"
        text={linkTo((address) => `mailto:${encodeURIComponent(address)}`)}
      />
      <InfoField name="street" label="COMMON.STREET" text={itself} />
      <InfoField name="city" label="INPUTS.LOCATION" text={itself} />
      <InfoField name="website" label="FILE_CONTACTS.WEBSITE" layout="full" text={linkTo(webAddress)} />
    </InfoCards>
    <PreviewRichTextInput name="note" mode="text" />
    <PartnerContacts />
  </PreviewForm>
)

const itself = (value: ReactNode) => value

const linkTo = (address: (value: string) => string | undefined) => (value: string | null) => {
  const href = value ? address(value) : undefined
  return href ? (
    <a className={text.link} href={href} target="_blank" rel="noopener noreferrer">
      {value}
    </a>
  ) : (
    value
  )
}
