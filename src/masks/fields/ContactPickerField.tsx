import { useWatch } from 'react-hook-form'
import type { AnyRecord, DataFilter } from '../../data/request.ts'
import { businessPartnerEntity, ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { ContactPicker, contactPickerFields } from '../../pickers/ContactPicker.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { PickerField } from './PickerField.tsx'
import type { NamedPickerFieldProps } from './pickerFields.tsx'
import { useContactActions } from './useContactActions.tsx'

interface Props extends NamedPickerFieldProps {
  /** The field with the contact's company. The contact is only shown if it is filled. */
  partner?: string
  showContactActions?: boolean
}

export function ContactPickerField({ partner = 'businessPartner', ...field }: Props) {
  const value = useWatch({ name: partner })
  const record: AnyRecord | null | undefined = value?.data ?? value
  return record?.id ? <ContactOf {...field} partner={record} /> : null
}

function ContactOf({ partner, showContactActions = true, ...field }: Omit<Props, 'partner'> & { partner: AnyRecord }) {
  const actions = useContactActions(partner, useWatch({ name: field.name }))
  const entity = businessPartnerEntity(partner)
  // The type is needed because customers and suppliers can have the same id.
  const isOfPartner: DataFilter = [
    { businessPartnerId: { $eq: partner.id } },
    { businessPartnerType: { $eq: ObjectTypeByEntity[entity] } },
  ]
  return (
    <PickerField
      label="COMMON.CONTACT"
      picker={
        <ContactPicker prefilter={isOfPartner} mainContactId={partner.mainContactId ?? partner.mainContact?.id} />
      }
      footer={
        <PickerFooter
          hideListButton
          entity="contact"
          template={{ entity, id: partner.id }}
          prefilter={isOfPartner}
          data={contactPickerFields}
        />
      }
      text={(contact) => contact?.displayName}
      actions={showContactActions ? actions : undefined}
      empty={null}
      {...field}
    />
  )
}
