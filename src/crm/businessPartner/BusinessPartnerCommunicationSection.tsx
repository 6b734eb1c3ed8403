import { ExternalLink, Mail, Phone } from 'lucide-react'
import { useWatch } from 'react-hook-form'
import { useEmailAddressCheck } from '../../core/emailAddress.ts'
import { siteAddress } from '../../lib/webAddress.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import type { InputAction } from '../../ui/fields/FieldTrail.tsx'
import { partnerFields } from './businessPartnerFields.ts'

const { Field } = fieldsOf(partnerFields)

export function BusinessPartnerCommunicationSection() {
  const isPrivate = !!useWatch({ name: 'isPrivateCustomer' })
  const checkAddress = useEmailAddressCheck()
  const { data } = useMask()
  const stored = (field: string): string => data?.[field] ?? ''
  return (
    <FormSection title="MASK.COMMUNICATION">
      <Field
        name="eMail"
        label="INPUTS.EMAIL"
        inputMode="email"
        actions={write(stored('eMail'))}
        onBlur={({ currentTarget: { value } }) => value && checkAddress(value)}
      />
      <Field name="website" label="INPUTS.WEB" inputMode="url" actions={visit(stored('website'))} />
      <Field name="phoneNumber" label="INPUTS.PHONE" inputMode="tel" actions={call(stored('phoneNumber'))} />
      <Field name="faxNumber" label="INPUTS.FAX" inputMode="tel" />
      {isPrivate && (
        <>
          <Field name="eMail2" label="INPUTS.FURTHER_EMAILS" inputMode="email" actions={write(stored('eMail2'))} />
          <Field name="mobileNumber" label="INPUTS.MOBILE" inputMode="tel" actions={call(stored('mobileNumber'))} />
          <Field
            name="phoneNumber2"
            label="INPUTS.FURTHER_PHONE"
            inputMode="tel"
            actions={call(stored('phoneNumber2'))}
          />
        </>
      )}
    </FormSection>
  )
}

const link = (text: string | undefined, action: Omit<InputAction, 'title'>) =>
  text ? [{ title: text, ...action }] : undefined
const write = (address: string) => link(address, { href: `mailto:${address}`, IconComponent: Mail })
const call = (number: string) => link(number, { href: `tel:${number}`, IconComponent: Phone })
const visit = (website: string) =>
  link(siteAddress(website) && website, {
    href: siteAddress(website),
    target: '_blank',
    rel: 'noreferrer',
    IconComponent: ExternalLink,
  })
