import { useMemo } from 'react'
import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../../../data/request.ts'
import { type TextKey, useT } from '../../../i18n/texts.ts'
import { useMaskController } from '../../../masks/fields/binding.tsx'
import { MaskDateTimeInput } from '../../../masks/fields/DateField.tsx'
import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { layoutClass } from '../../../masks/frame/MaskGrid.tsx'
import { recordKinds } from '../../../model/kinds.ts'
import { businessPartnerEntity } from '../../../model/objectTypes.ts'
import { BankAccountPicker, bankAccountText } from '../../../pickers/BankAccountPicker.tsx'
import { dateSectionsFrom } from '../../../ui/fields/dateSections.ts'
import { InputGroup, InputGroupItem } from '../../../ui/fields/InputGroup.tsx'
import { addDays, daysBetween, startOfDay } from '../../days.ts'
import { useStaysOpen } from '../DocumentFrame.tsx'
import { useDocumentContext, useDraftValue } from '../DraftContext.tsx'
import { tradeDocumentFields } from './sectionFields.ts'
import { useHas } from './useHas.ts'

const {
  CurrencyPickerField,
  DeliveryKindPickerField,
  NumberField,
  PartialInvoiceLogicPickerField,
  PaymentKindPickerField,
  PickerField,
  PriceGroupPickerField,
} = tradeDocumentFields

export function PaymentSection() {
  const t = useT()
  const has = useHas()
  // The currency changes prices, so it is locked until `frozen` is loaded.
  const frozen = useWatch({ name: 'frozen' })
  const staysOpen = useStaysOpen()
  const hasSecondDiscount = useHasSecondDiscount()
  if (!has('paymentId')) return null
  return (
    <>
      <FormSection title="MASK.PAYMENT">
        <PaymentKindPickerField name="paymentKind" layout="wide" />
        <CurrencyPickerField name="currency" layout="half" disabled={frozen === false ? staysOpen : true} />
        <NumberField
          name="paymentDeadline"
          label="INPUTS.NET_PAYMENT"
          layout="half"
          unit={t('INPUTS.DAYS')}
          maximumFractionDigits={0}
        />
        <PriceGroupPickerField name="priceGroup" disabled={frozen === false ? staysOpen : true} />
        {has('deliveryKindId') && <DeliveryKindPickerField name="deliveryKind" />}
        {has('partialInvoiceLogic') && <PartialInvoiceLogicPickerField name="partialInvoiceLogic" />}
        {has('bankDetailsId') && <BankField />}
      </FormSection>
      <FormSection title="INPUTS.DISCOUNT">
        <CashDiscount days="skontoDurationDays" percent="skonto" label="INPUTS.DISCOUNT" />
        {hasSecondDiscount && <CashDiscount days="skontoDurationDays2" percent="skonto2" label="INPUTS.DISCOUNT_2" />}
      </FormSection>
    </>
  )
}

interface CashDiscountProps {
  days: 'skontoDurationDays' | 'skontoDurationDays2'
  percent: 'skonto' | 'skonto2'
  label: TextKey
}

function CashDiscount({ days, percent, label }: CashDiscountProps) {
  const t = useT()
  return (
    <div className={layoutClass('long')}>
      <InputGroup>
        <InputGroupItem>
          <NumberField name={days} label={label} unit={t('INPUTS.DAYS')} maximumFractionDigits={0} />
        </InputGroupItem>
        <InputGroupItem>
          <NumberField name={percent} label="INPUTS.DISCOUNT_VALUE" unit="%" />
        </InputGroupItem>
        <InputGroupItem>
          <DueDate days={days} />
        </InputGroupItem>
      </InputGroup>
    </div>
  )
}

/** Most documents have only one cash discount. The fields of the second one stay while the user empties them. */
function useHasSecondDiscount() {
  const isSet = ({ skonto2, skontoDurationDays2 }: AnyRecord) => !!skonto2 || !!skontoDurationDays2
  const wasSet = useDraftValue(({ stored }) => isSet(stored))
  return useWatch({ compute: isSet }) || wasSet
}

/** Offers the bank accounts of the document's company. */
function BankField() {
  const partner = useWatch({ name: 'businessPartnerContactCombined.businessPartner' })
  const entity = businessPartnerEntity(partner)
  return (
    <PickerField
      name="bankDetails"
      label="INPUTS.BANK_DETAILS"
      disabled={partner?.id ? undefined : true}
      picker={<BankAccountPicker entity={entity} entityId={partner?.id} />}
      text={bankAccountText}
      empty={null}
    />
  )
}

/** The last day of the cash discount. The server stores it as days after the document's date. */
function DueDate({ days }: Pick<CashDiscountProps, 'days'>) {
  const t = useT()
  const { kind } = useDocumentContext()
  const date: string | null = useWatch({ name: recordKinds[kind].date })
  const { value, onChange } = useMaskController({ name: days }).field
  const choose = (chosen: string) => {
    if (chosen && date) onChange(Math.max(0, daysBetween(date, chosen)))
  }
  return (
    <MaskDateTimeInput
      dateLabel={t('INPUTS.DUE_DATE')}
      withTime={false}
      clearable={false}
      dateSections={useMemo(() => dateSectionsFrom(() => startOfDay(date ?? '')), [date])}
      value={date ? addDays(date, value ?? 0) : null}
      onChange={({ target }) => choose(target.value)}
    />
  )
}
