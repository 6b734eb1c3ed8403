import type { ReactNode } from 'react'
import { useWatch } from 'react-hook-form'
import { notify } from '../../core/notify.ts'
import type { AnyRecord, DataFilter } from '../../data/request.ts'
import { t } from '../../i18n/texts.ts'
import { businessPartnerEntity, ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { ContactPicker, contactPickerFields } from '../../pickers/ContactPicker.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { useOpenEntryState } from '../../ui/fields/openEntry.ts'
import { PickerField } from './PickerField.tsx'
import type { NamedPickerFieldProps } from './pickerFields.tsx'
import { useContactActions } from './useContactActions.tsx'

interface Props extends NamedPickerFieldProps {
  /** The field with the contact's company. Without a company the contact is hidden. */
  partner?: string
  /** Replaces the hidden contact. */
  fallback?: ReactNode
  showContactActions?: boolean
}

export function ContactPickerField({ partner = 'businessPartner', fallback, ...field }: Props) {
  const value = useWatch({ name: partner })
  const record: AnyRecord | null | undefined = value?.data ?? value
  // The user can type the contact while the company is still being searched.
  const search = useOpenEntryState(partner)
  if (!record?.id && !search) return fallback
  return <ContactOf {...field} partner={record ?? {}} search={search} />
}

interface ContactProps extends Omit<Props, 'partner'> {
  partner: AnyRecord
  /** Set while the company is being searched, and if it was not found. */
  search: ReturnType<typeof useOpenEntryState>
}

function ContactOf({ partner, search, showContactActions = true, ...field }: ContactProps) {
  const chosen = useWatch({ name: field.name })
  const actions = useContactActions(partner, chosen)
  const entity = businessPartnerEntity(partner)
  /** While the picker is open, a colleague can change the company. The list then still shows the former contacts. */
  const ofPartner = (contact: AnyRecord) => {
    const { businessPartnerId: id, businessPartnerType: type } = contact
    const isOther = String(id) !== String(partner.id) || type !== ObjectTypeByEntity[entity]
    if (!id || !partner.id || !isOther) return contact
    notify({ text: t('MASK.RECORD_CHANGED'), variant: 'error' })
    return chosen
  }
  // The type is needed because customers and suppliers can have the same id.
  const isOfPartner: DataFilter = [
    { businessPartnerId: { $eq: partner.id } },
    { businessPartnerType: { $eq: ObjectTypeByEntity[entity] } },
  ]
  return (
    <PickerField
      label="COMMON.CONTACT"
      picker={
        <ContactPicker
          prefilter={isOfPartner}
          mainContactId={partner.mainContactId ?? partner.mainContact?.id}
          partnerSearch={search}
        />
      }
      footer={
        search ? undefined : (
          <PickerFooter
            hideListButton
            entity="contact"
            template={{ entity, id: partner.id }}
            prefilter={isOfPartner}
            data={contactPickerFields}
          />
        )
      }
      text={(contact) => contact?.displayName}
      fromItem={ofPartner}
      actions={showContactActions ? actions : undefined}
      empty={null}
      {...field}
    />
  )
}
