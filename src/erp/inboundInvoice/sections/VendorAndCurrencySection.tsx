import { useWatch } from 'react-hook-form'
import { formattedRate, useDefaultCurrency, useExchangeRates } from '../../../data/currency.ts'
import { currencyLabel, formatNumber } from '../../../i18n/numbers.ts'
import { useT } from '../../../i18n/texts.ts'
import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { useMask } from '../../../masks/mask.tsx'
import { BankAccountPicker, bankAccountText } from '../../../pickers/BankAccountPicker.tsx'
import { LabeledInput } from '../../../ui/fields/LabeledInput.tsx'
import { fields } from '../invoiceFields.ts'

const { CurrencyPickerField, PickerField, SupplierPickerField } = fields

export function VendorAndCurrencySection() {
  const supplierId = useWatch({ name: 'supplier', compute: (supplier) => supplier?.id })
  return (
    <FormSection title="MASK.VENDOR_AND_CURRENCY">
      <SupplierPickerField name="supplier" label="COMMON.CREDITOR" layout="wide" required empty={undefined} />
      <PickerField
        name="bankDetails"
        label="INPUTS.BANK_DETAILS"
        disabled={supplierId ? undefined : true}
        picker={<BankAccountPicker entity="supplier" entityId={supplierId} />}
        text={bankAccountText}
        empty={null}
      />
      <CurrencyField />
    </FormSection>
  )
}

/** The currency can only be chosen before the invoice is stored, because amounts depend on it. */
function CurrencyField() {
  const t = useT()
  const { isEditMode } = useMask()
  const currency = useWatch({ name: 'currency' })
  const { currency: own } = useDefaultCurrency()
  const rateOf = useExchangeRates()
  const isForeign = currency?.id && own && currency.id !== own.id
  const rate = isForeign ? rateOf(currency.id) : undefined
  return (
    <>
      <CurrencyPickerField
        name="currency"
        disabled={isEditMode || undefined}
        text={(chosen) =>
          isForeign
            ? t('CURRENCY.CONVERSION', { from: currencyLabel(chosen), to: currencyLabel(own) })
            : currencyLabel(chosen)
        }
        empty={null}
      />
      {isForeign && (
        <LabeledInput
          disabled
          label={t('INPUTS.EXCHANGE_RATE')}
          value={`${formattedRate(rate)} ${currencyLabel(currency)} = ${formatNumber(1)} ${currencyLabel(own)}`}
        />
      )}
    </>
  )
}
