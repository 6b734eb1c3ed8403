/*
 * Offers one form field for either kind of business partner. The value in the form decides the
 * label, while the open tab of the picker decides which entity the footer works with. Both meet in
 * `PickerField`, where props from the caller come last and so replace the defaults set here.
 */
import { useState } from 'react'
import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../data/request.ts'
import {
  type BusinessPartnerEntity,
  BusinessPartnerPicker,
  businessPartnerEntity,
  businessPartnerPickerFields,
} from '../pickers/BusinessPartnerPicker.tsx'
import { PickerFooter } from '../pickers/PickerFooter.tsx'
import { WebsiteFavicon } from '../ui/WebsiteFavicon.tsx'
import css from './BusinessPartnerPickerField.module.css'
import { PickerField } from './PickerField.tsx'
import type { NamedPickerFieldProps } from './pickerFields.tsx'

interface Props extends NamedPickerFieldProps {
  /** Customers and suppliers when left out. */
  entities?: readonly BusinessPartnerEntity[]
}

/** A customer or a supplier, found or created here; `__typename` tells which. */
export function BusinessPartnerPickerField({ entities, ...field }: Props) {
  // Only the first render uses this start value: the first allowed entity, or `customer`. After
  // that it follows the tabs of the picker.
  const [entity, setEntity] = useState<BusinessPartnerEntity>(entities?.[0] ?? 'customer')
  const value = useWatch({ name: field.name })
  // The form may hold something other than a partner record, so `toItem` converts it before the
  // label is chosen.
  const partner = (field.toItem ? field.toItem(value) : value) as AnyRecord | null | undefined
  return (
    <PickerField
      label={partner ? labels[businessPartnerEntity(partner)] : 'COMMON.BUSINESS_PARTNER'}
      picker={<BusinessPartnerPicker favorites entities={entities} onTabChange={setEntity} />}
      footer={<PickerFooter entity={entity} data={businessPartnerPickerFields} />}
      text={partnerText}
      empty={null}
      {...field}
    />
  )
}

const labels = { customer: 'COMMON.CUSTOMER', supplier: 'COMMON.SUPPLIER' } as const

/**
 * Gives nothing to show for a missing partner or an empty name. The `title` makes the full name
 * readable on hover.
 */
export const partnerText = (partner: AnyRecord | null | undefined) =>
  partner?.name && (
    <span className={css.partner}>
      <WebsiteFavicon website={partner.website} />
      <span title={partner.name}>{partner.name}</span>
    </span>
  )
