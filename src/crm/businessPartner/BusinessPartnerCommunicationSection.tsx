import { ExternalLink, Mail, Phone } from 'lucide-react'
import { useWatch } from 'react-hook-form'
import { useEmailAddressCheck } from '../../core/emailAddress.ts'
import { fieldsOf } from '../../masks/fieldsOf.ts'
import { MaskSection } from '../../masks/MaskSection.tsx'
import { useMask } from '../../masks/mask.tsx'

const { Field } = fieldsOf<'customer' | 'supplier'>()

export function BusinessPartnerCommunicationSection() {
  const isPrivate = !!useWatch({ name: 'isPrivateCustomer' })
  const { data = {} } = useMask()
  const checkAddress = useEmailAddressCheck()
  const call = (number = '') => [{ href: `tel:${number}`, title: number, icon: <Phone size={20} strokeWidth={1.75} /> }]
  const write = (address = '') => [
    { href: `mailto:${address}`, title: address, icon: <Mail size={20} strokeWidth={1.75} /> },
  ]
  return (
    <MaskSection title="MASK.COMMUNICATION">
      <Field
        name="eMail"
        label="INPUTS.EMAIL"
        actions={write(data.eMail)}
        onBlur={({ currentTarget: { value } }) => value && checkAddress(value)}
      />
      <Field name="website" label="INPUTS.WEB" actions={visit(data.website)} />
      <Field name="phoneNumber" label="INPUTS.PHONE" actions={call(data.phoneNumber)} />
      <Field name="faxNumber" label="INPUTS.FAX" />
      {isPrivate && (
        <>
          <Field name="eMail2" label="INPUTS.FURTHER_EMAILS" actions={write(data.eMail2)} />
          <Field name="mobileNumber" label="INPUTS.MOBILE" actions={call(data.mobileNumber)} />
          <Field name="phoneNumber2" label="INPUTS.FURTHER_PHONE" actions={call(data.phoneNumber2)} />
        </>
      )}
    </MaskSection>
  )
}

const visit = (website = '') => [
  {
    // Stored with and without its scheme.
    href: /^https?:\/\//i.test(website) ? website : `https://${website}`,
    target: '_blank',
    rel: 'noreferrer',
    title: website,
    icon: <ExternalLink size={20} strokeWidth={1.75} />,
  },
]
