/*
 * Lets the user pick a contact of one given business partner and offers a mail link while the
 * chosen contact has an address. The same filter goes to the picker and its footer, so both are
 * limited to that partner. Props from the caller come last and can replace the defaults.
 */
import { Mail } from 'lucide-react'
import { useWatch } from 'react-hook-form'
import type { DataFilter } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { ContactPicker, contactPickerFields } from '../pickers/ContactPicker.tsx'
import { PickerFooter } from '../pickers/PickerFooter.tsx'
import { PickerField } from './PickerField.tsx'
import type { NamedPickerFieldProps } from './pickerFields.tsx'

interface Props extends NamedPickerFieldProps {
  /** Whose people. Ids alone would mix those of a customer and a supplier. */
  partner: { entity: 'customer' | 'supplier'; id: number }
  showContactActions?: boolean
}

export function ContactPickerField({ partner, showContactActions = true, ...field }: Props) {
  const t = useT()
  // Takes only the address out of the contact, and copes with an empty field.
  const eMail = useWatch({ name: field.name, compute: (contact) => contact?.eMail })
  const isOfPartner: DataFilter = [
    { businessPartnerId: { $eq: partner.id } },
    { businessPartnerType: { $eq: ObjectTypeByEntity[partner.entity] } },
  ]
  // Built even without an address, but passed on only if there is one. The encoding keeps
  // characters such as `?` and `&` from being read as parts of the link.
  const write = { href: `mailto:${encodeURIComponent(eMail)}`, icon: <Mail size={18} />, title: t('INPUTS.EMAIL') }
  return (
    <PickerField
      label="COMMON.CONTACT"
      picker={<ContactPicker prefilter={isOfPartner} />}
      footer={
        <PickerFooter
          hideListButton
          entity="contact"
          template={partner}
          prefilter={isOfPartner}
          data={contactPickerFields}
        />
      }
      text={(contact) => contact?.displayName}
      actions={showContactActions && eMail ? [write] : undefined}
      empty={null}
      {...field}
    />
  )
}
