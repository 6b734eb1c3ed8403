import { useState } from 'react'
import type { AnyRecord } from '../data/request.ts'
import {
  type BusinessPartnerEntity,
  BusinessPartnerPicker,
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
  const [entity, setEntity] = useState<BusinessPartnerEntity>(entities?.[0] ?? 'customer')
  return (
    <PickerField
      label="COMMON.BUSINESSPARTNER"
      picker={<BusinessPartnerPicker favorites entities={entities} onTabChange={setEntity} />}
      footer={<PickerFooter entity={entity} data={businessPartnerPickerFields} />}
      text={partnerText}
      empty={null}
      {...field}
    />
  )
}

export const partnerText = (partner: AnyRecord | null | undefined) =>
  partner?.name && (
    <span className={css.partner}>
      <WebsiteFavicon website={partner.website} />
      <span title={partner.name}>{partner.name}</span>
    </span>
  )
