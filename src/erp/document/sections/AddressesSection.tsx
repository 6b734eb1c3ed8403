import { ChevronUp } from 'lucide-react'
import { useState } from 'react'
import { useWatch } from 'react-hook-form'
import { notify } from '../../../core/notify.ts'
import { SettingsCatalogue } from '../../../core/settings/catalogue.ts'
import { useSetting } from '../../../core/settings/SettingsProvider.tsx'
import type { AnyRecord } from '../../../data/request.ts'
import { useT } from '../../../i18n/texts.ts'
import { useIdRules, useMaskController } from '../../../masks/fields/binding.tsx'
import { MaskPickerTargetButton } from '../../../masks/fields/PickerField.tsx'
import { useContactActions } from '../../../masks/fields/useContactActions.tsx'
import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { type FieldLayout, layoutClass } from '../../../masks/frame/MaskGrid.tsx'
import { useMask } from '../../../masks/mask.tsx'
import { linkPartner } from '../../../masks/record/linkedRecords.ts'
import { businessPartnerEntity } from '../../../model/objectTypes.ts'
import { IconButtonWithTooltip } from '../../../ui/buttons/IconButtonWithTooltip.tsx'
import css from './AddressesSection.module.css'
import { tradeDocumentFields } from './sectionFields.ts'
import { useHas } from './useHas.ts'

const { BusinessPartnerPickerField, ContactPickerField, Field } = tradeDocumentFields

const main = {
  partner: 'businessPartnerContactCombined.businessPartner',
  contact: 'businessPartnerContactCombined.contact',
  text: 'businessPartnerText',
} as const
const additional = <const N extends 1 | 2 | 3>(n: N) =>
  ({
    partner: `additionalAddress${n}.businessPartner`,
    contact: `additionalAddress${n}.contact`,
    text: `additionalAddress${n}Text`,
  }) as const
const addresses = { main, delivery: additional(1), invoice: additional(2), third: additional(3) }

/** The company of the document, and its delivery and billing addresses. */
export function AddressesSection() {
  const has = useHas()
  const showThird = useSetting(SettingsCatalogue.erpShowAdditionalAddress3()).value
  const isFull = has('additionalAddress1') && showThird
  return (
    <FormSection title="MASK.PARTICIPANTS_AND_ADDRESSES">
      <Addresses layout={isFull ? undefined : 'wide'} />
    </FormSection>
  )
}

/** The addresses without a section frame, as the paper tab shows them. `layout` applies to the first address. */
export function Addresses({ layout }: { layout?: FieldLayout }) {
  const t = useT()
  const has = useHas()
  const { isEditMode } = useMask()
  const showThird = useSetting(SettingsCatalogue.erpShowAdditionalAddress3()).value
  const thirdName = useSetting(SettingsCatalogue.erpAdditionalAddress3Name()).value.trim()
  const warn = () => {
    if (isEditMode) notify({ text: t('WARNINGS.CHANGING_BILLING_ADDRESS'), autoHideDuration: 6000 })
  }
  return (
    <>
      <AddressBlock of="main" layout={layout} isPartnerFixed={isEditMode} />
      {has('additionalAddress1') && (
        <>
          <AddressBlock of="delivery" label={t('COMMON.DELIVERY_ADDRESS')} />
          <AddressBlock of="invoice" label={t('COMMON.INVOICE_ADDRESS')} onPartnerChange={warn} />
          {showThird && <AddressBlock of="third" label={thirdName || t('ERP.ADDITIONAL_ADDRESS_DEFAULT_NAME')} />}
        </>
      )}
    </>
  )
}

interface BlockProps {
  of: keyof typeof addresses
  label?: string
  layout?: FieldLayout
  /** Set if the server has created the document for this company, which cannot be changed. */
  isPartnerFixed?: boolean
  onPartnerChange?: () => void
}

/** Shows an address as one line, and its fields after a click. */
function AddressBlock({ of, label, layout, isPartnerFixed, onPartnerChange }: BlockProps) {
  const t = useT()
  const names = addresses[of]
  const { data } = useMask()
  const [isOpen, setOpen] = useState<boolean>()
  // Watched separately: while the company changes, the contact and the company in the form do not match.
  const { value: linked, error } = useMaskController({ name: names.partner }).field
  const ofId = useIdRules(names.partner)
  const contact = useWatch({ name: names.contact })
  const mainLinked = useWatch({ name: main.partner })
  const mainContact = useWatch({ name: main.contact })
  const partner: AnyRecord | undefined = linked?.data
  const actions = useContactActions(partner, contact)
  const kind = businessPartnerEntity(partner)
  const title =
    label ??
    [t(`COMMON.${kind.toUpperCase()}` as 'COMMON.CUSTOMER'), partner?.number && `#${partner.number}`]
      .filter(Boolean)
      .join(' ')

  if (!isOpen) {
    // The type must match, too: a customer and a supplier can have the same id.
    const isSame =
      of !== 'main' &&
      linked?.id === mainLinked?.id &&
      linked?.businessPartnerType === mainLinked?.businessPartnerType &&
      contact?.id === mainContact?.id
    const person = [contact?.firstName, contact?.name].filter(Boolean).join(' ')
    return (
      <MaskPickerTargetButton
        className={layoutClass(layout)}
        label={title}
        value={isSame ? t('COMMON.IDENTICAL') : [partner?.name, person].filter(Boolean).join(' | ')}
        error={error ?? ofId.error}
        actions={actions}
        autoFocus={isOpen === false}
        onClick={() => setOpen(true)}
      />
    )
  }
  return (
    <div ref={focusFirst} className={`${css.open} ${layoutClass(layout)}`}>
      <BusinessPartnerPickerField
        name={names.partner}
        label={{ text: title }}
        number={undefined}
        disabled={isPartnerFixed || undefined}
        // The main company is required, the other addresses can be empty.
        empty={of === 'main' ? undefined : null}
        fromItem={(partner) => {
          onPartnerChange?.()
          return linkPartner(partner)
        }}
      />
      <ContactPickerField name={names.contact} partner={names.partner} showContactActions={false} />
      <Field
        name={names.text}
        label="FILE_CONTACTS.ADDRESS"
        multilineWithDynamicHeight
        minRows={4}
        // The address is required: clearing the field restores the stored one.
        parse={(typed) => typed || data?.[names.text]}
      />
      <IconButtonWithTooltip
        className={css.close}
        icon={<ChevronUp size={18} />}
        tooltip={t('COMMON.LESS')}
        onClick={() => setOpen(false)}
      />
    </div>
  )
}

/** Moves the focus to the first field, so that keyboard users can continue there. */
const focusFirst = (block: HTMLElement | null) =>
  block?.querySelector<HTMLElement>(':is(button, textarea):enabled')?.focus({ preventScroll: true })
