import { DateTime } from 'luxon'
import { useWatch } from 'react-hook-form'
import { writeMoment } from '../../../i18n/dates.ts'
import { useT } from '../../../i18n/texts.ts'
import { useMaskController } from '../../../masks/fields/binding.tsx'
import { MaskDateTimeInput } from '../../../masks/fields/DateField.tsx'
import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { layoutClass } from '../../../masks/frame/MaskGrid.tsx'
import { recordKinds } from '../../../model/kinds.ts'
import { businessPartnerEntity } from '../../../model/objectTypes.ts'
import { BankAccountPicker, bankAccountText } from '../../../pickers/BankAccountPicker.tsx'
import { InputGroup, InputGroupItem } from '../../../ui/fields/InputGroup.tsx'
import { useStaysOpen } from '../DocumentFrame.tsx'
import { useDraftCopy } from '../draft.tsx'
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
  if (!has('paymentId')) return null
  return (
    <>
      <FormSection title="MASK.PAYMENT">
        <PaymentKindPickerField name="paymentKind" layout="wide" />
        <CurrencyPickerField name="currency" disabled={frozen === false ? staysOpen : true} />
        <NumberField
          name="paymentDeadline"
          label="INPUTS.NET_PAYMENT"
          unit={t('INPUTS.DAYS')}
          maximumFractionDigits={0}
        />
        <PriceGroupPickerField name="priceGroup" disabled={frozen === false ? staysOpen : true} />
        {has('deliveryKindId') && <DeliveryKindPickerField name="deliveryKind" />}
        {has('partialInvoiceLogic') && <PartialInvoiceLogicPickerField name="partialInvoiceLogic" />}
        {has('bankDetailsId') && <BankField />}
      </FormSection>
      <FormSection title="INPUTS.DISCOUNT">
        <div className={layoutClass('long')}>
          <InputGroup>
            <InputGroupItem>
              <NumberField
                name="skontoDurationDays"
                label="INPUTS.DISCOUNT"
                unit={t('INPUTS.DAY')}
                maximumFractionDigits={0}
              />
            </InputGroupItem>
            <InputGroupItem>
              <NumberField name="skonto" label="INPUTS.DISCOUNT_VALUE" unit="%" />
            </InputGroupItem>
            <InputGroupItem>
              <DueDate />
            </InputGroupItem>
          </InputGroup>
        </div>
      </FormSection>
    </>
  )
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
function DueDate() {
  const t = useT()
  const { kind } = useDraftCopy()
  const date: string | null = useWatch({ name: recordKinds[kind].date })
  const { value, onChange } = useMaskController({ name: 'skontoDurationDays' }).field
  const start = date ? DateTime.fromISO(date).startOf('day') : undefined
  const choose = (chosen: string) => {
    if (!chosen || !start) return
    onChange(Math.max(0, Math.round(DateTime.fromISO(chosen).startOf('day').diff(start, 'days').days)))
  }
  return (
    <MaskDateTimeInput
      dateLabel={t('INPUTS.DUE_DATE')}
      withTime={false}
      clearable={false}
      value={start ? writeMoment(start.plus({ days: value ?? 0 })) : null}
      onChange={({ target }) => choose(target.value)}
    />
  )
}
