/*
 * Provides the form fields for choosing a customer, a supplier or either of the two. All three
 * share `PartnerField`, which watches the form value to find the chosen partner and derives the
 * label and the open action from it. The tab of the picker is kept separately, because the footer
 * follows the tab and not the chosen partner.
 */
import { useState } from 'react'
import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../../data/request.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import {
  type BusinessPartnerEntity,
  BusinessPartnerPicker,
  businessPartnerPickerFields,
  otherThan,
} from '../../pickers/BusinessPartnerPicker.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { WebsiteFavicon } from '../../ui/look/WebsiteFavicon.tsx'
import { useOpenFileAction } from '../files/useOpenFileAction.ts'
import { linkPartner } from '../record/linkedRecords.ts'
import css from './BusinessPartnerPickerField.module.css'
import { PickerField } from './PickerField.tsx'
import type { NamedPickerFieldProps } from './pickerFields.tsx'

export const CustomerPickerField = (field: NamedPickerFieldProps) => <PartnerField {...field} entities={['customer']} />
export const SupplierPickerField = (field: NamedPickerFieldProps) => <PartnerField {...field} entities={['supplier']} />

/** For fields that accept customers and suppliers. The value includes the kind of the partner. */
export const BusinessPartnerPickerField = (field: NamedPickerFieldProps & Pick<Props, 'except'>) => (
  <PartnerField
    toItem={(linked) => linked?.data}
    fromItem={linkPartner}
    text={(linked) => partnerText(linked?.data)}
    number={(linked) => linked.data?.number}
    {...field}
  />
)

interface Props extends NamedPickerFieldProps {
  /**
   * Without this the picker is not limited to one kind, and the label stays neutral until a
   * partner is chosen.
   */
  entities?: readonly BusinessPartnerEntity[]
  /** The company to exclude. */
  except?: AnyRecord | null
}

/**
 * `field` is spread last on the `PickerField`, so a caller's `text`, `number` or `toItem` replaces
 * the default here. `BusinessPartnerPickerField` relies on this for its linked values.
 */
function PartnerField({ entities, except, ...field }: Props) {
  // The kind on the open tab. It starts with the first permitted kind, or with customers if there
  // is no restriction.
  const [entity, setEntity] = useState<BusinessPartnerEntity>(entities?.[0] ?? 'customer')
  const value = useWatch({ name: field.name })
  // The value is either a link with the partner in `data` or the partner itself. Both forms end up
  // as the plain partner.
  const partner: AnyRecord | null | undefined = value?.data ?? value
  // A link carries the kind beside `data`, so the link is asked first. A value without
  // `businessPartnerType` leaves the decision to the partner.
  const kind = businessPartnerEntity(value?.businessPartnerType ? value : partner)
  const actions = useOpenFileAction(kind, partner?.id)
  return (
    <PickerField
      actions={actions}
      label={partner?.name ? labels[kind] : entities ? labels[entity] : 'COMMON.BUSINESS_PARTNER'}
      picker={<BusinessPartnerPicker favorites entities={entities} except={except} onTabChange={setEntity} />}
      footer={<PickerFooter entity={entity} data={businessPartnerPickerFields} prefilter={otherThan(except, entity)} />}
      text={partnerText}
      number={(partner) => partner.number}
      empty={null}
      {...field}
    />
  )
}

const labels = { customer: 'COMMON.CUSTOMER', supplier: 'COMMON.SUPPLIER' } as const

/**
 * Without a name this returns the missing name itself, so no icon appears alone.
 */
const partnerText = (partner: AnyRecord | null | undefined) =>
  partner?.name && (
    <span className={css.partner}>
      <WebsiteFavicon website={partner.website} />
      <span title={partner.name}>{partner.name}</span>
    </span>
  )
