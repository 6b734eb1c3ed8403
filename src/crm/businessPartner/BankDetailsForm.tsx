import { useState } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { MaskLabeledCheckbox } from '../../masks/fields/CheckField.tsx'
import { MaskDateTimeInput } from '../../masks/fields/DateField.tsx'
import { MaskLabeledInput } from '../../masks/fields/Field.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { pastDateSections } from '../../ui/fields/dateSections.ts'
import css from './BankDetailsForm.module.css'
import { MaskPopoverForm } from './MaskPopoverForm.tsx'

interface Props {
  /** The initial values; the form is open while they are set. */
  entry?: FormValues
  onSubmit: (entry: FormValues) => void
  onClose: () => void
}

/** Edits a copy of a bank account. No field is required. */
export function BankDetailsForm({ entry, onSubmit, onClose }: Props) {
  const t = useT()
  const [given, setGiven] = useState(entry)
  const [copy, setCopy] = useState<FormValues>(entry ?? {})
  // While the form closes, `entry` is undefined and the old values stay visible.
  if (entry && entry !== given) {
    setGiven(entry)
    setCopy(entry)
  }
  if (!entry && given) setGiven(undefined)

  const change = (changes: FormValues) => setCopy((old) => ({ ...old, ...changes }))
  const text = (name: string, label: TextKey, isFirst = false) => (
    <MaskLabeledInput
      autoComplete="off"
      // biome-ignore lint/a11y/noAutofocus: users open the form in order to type
      autoFocus={isFirst}
      label={t(label)}
      value={copy[name] ?? ''}
      onChange={(event) => change({ [name]: event.target.value })}
    />
  )
  return (
    <MaskPopoverForm open={!!entry} title={t('INPUTS.BANK_DETAILS')} cancel={onClose} submit={() => onSubmit(copy)}>
      <div className={css.fields}>
        {text('name', 'INPUTS.CREDIT_INSTITUTION', true)}
        {text('accountOwner', 'INPUTS.ACCOUNT_OWNER')}
        <div className={css.row}>
          {text('iban', 'INPUTS.IBAN')}
          {text('bic', 'INPUTS.BIC_OPTIONAL')}
        </div>
        <div className={css.row}>
          {text('accountNumber', 'INPUTS.ACCOUNT_NUMBER')}
          <MaskLabeledInput
            autoComplete="off"
            inputMode="numeric"
            label={t('INPUTS.BLZ')}
            value={copy.bankSortCode ?? ''}
            onChange={(event) => change({ bankSortCode: Number(event.target.value.replace(/\D/g, '')) || null })}
          />
        </div>
        <div className={css.row}>
          {text('mandateReferenceNumber', 'INPUTS.SEPA_MANDATE_REF_NUMBER')}
          <MaskDateTimeInput
            withTime={false}
            clearable={false}
            dateSections={pastDateSections}
            dateLabel={t('INPUTS.MANDATE_DATE')}
            value={copy.mandateDate}
            onChange={(event) => change({ mandateDate: event.target.value })}
          />
        </div>
        <MaskLabeledCheckbox
          label={t('INPUTS.STANDART_CUSTOMER_BANK_ACC')}
          checked={!!copy.isMainBank}
          onChange={(event) => change({ isMainBank: event.target.checked })}
        />
      </div>
    </MaskPopoverForm>
  )
}
