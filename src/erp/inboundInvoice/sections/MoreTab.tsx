import { Info } from 'lucide-react'
import { useWatch } from 'react-hook-form'
import { useDefaultCurrency } from '../../../data/currency.ts'
import { currencyLabel, formatNumber } from '../../../i18n/numbers.ts'
import { useT } from '../../../i18n/texts.ts'
import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { layoutClass } from '../../../masks/frame/MaskGrid.tsx'
import { useMask } from '../../../masks/mask.tsx'
import { pastDateSections } from '../../../ui/fields/dateSections.ts'
import { InputGroup, InputGroupItem } from '../../../ui/fields/InputGroup.tsx'
import { UnitInput } from '../../../ui/fields/UnitInput.tsx'
import { fields } from '../invoiceFields.ts'
import css from './sections.module.css'

const { DateField, NumberField, PaymentKindPickerField } = fields

export const MoreTab = () => (
  <>
    <PaymentSection />
    <FormSection title="INPUTS.DISCOUNT" columns={1}>
      <Discount days="skontoDurationDays" date="skontoDate" percent="skontoPercent" />
      <Discount days="skonto2DurationDays" date="skonto2Date" percent="skonto2" />
    </FormSection>
    <DeliverySection />
  </>
)

function PaymentSection() {
  const t = useT()
  return (
    <FormSection title="MASK.PAYMENT">
      <PaymentKindPickerField name="paymentKind" empty={null} />
      <div className={layoutClass('long')}>
        <InputGroup>
          <InputGroupItem>
            <DateField name="receivedDate" label="INPUTS.RECEIVED_DATE" disabled />
          </InputGroupItem>
          <InputGroupItem>
            <NumberField
              name="paymentTermDays"
              label="INPUTS.PERIOD"
              unit={t('INPUTS.DAYS')}
              maximumFractionDigits={0}
            />
          </InputGroupItem>
          <InputGroupItem>
            <DateField name="dueDate" label="INPUTS.DUE_DATE" clearable={false} />
          </InputGroupItem>
        </InputGroup>
      </div>
    </FormSection>
  )
}

interface DiscountProps {
  days: 'skontoDurationDays' | 'skonto2DurationDays'
  date: 'skontoDate' | 'skonto2Date'
  percent: 'skontoPercent' | 'skonto2'
}

/** Days, date and percentage of a cash discount, with the resulting amount. */
function Discount({ days, date, percent }: DiscountProps) {
  const t = useT()
  const { isCreateMode } = useMask()
  const { currency: own } = useDefaultCurrency()
  const [amount, rate, currency] = useWatch({ name: ['rAmount', percent, 'currency'] })
  return (
    <InputGroup>
      <InputGroupItem>
        <NumberField name={days} label="INPUTS.TO" unit={t('INPUTS.DAYS')} maximumFractionDigits={0} />
      </InputGroupItem>
      <InputGroupItem>
        <DateField name={date} label="INPUTS.DATE" />
      </InputGroupItem>
      <InputGroupItem>
        <NumberField name={percent} label="INPUTS.DISCOUNT" unit="%" />
      </InputGroupItem>
      <InputGroupItem>
        <UnitInput
          disabled
          label={t('COMMON.DISCOUNT_AMOUNT')}
          // The server converts amounts to the company's currency when it stores the invoice.
          unit={currencyLabel(isCreateMode ? currency : own)}
          value={formatNumber(((amount ?? 0) * (rate ?? 0)) / 100)}
        />
      </InputGroupItem>
    </InputGroup>
  )
}

function DeliverySection() {
  const t = useT()
  return (
    <FormSection title="MASK.DELIVERY">
      <DateField layout={null} name="plannedDeliveryDate" label="INPUTS.PLANNED_DELIVERY_DATE" />
      <DateField
        layout={null}
        dateSections={pastDateSections}
        name="deliveryDate"
        label="INPUTS.ACTUAL_DELIVERY_DATE"
      />
      <p className={`${css.hint} ${layoutClass('full')}`}>
        <Info size={16} aria-hidden />
        {t('MASK.DELIVERY_RELIABILITY_INFO')}
      </p>
    </FormSection>
  )
}
