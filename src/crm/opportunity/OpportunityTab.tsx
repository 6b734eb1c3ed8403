import { useRef } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import {
  buildRatingUpdate,
  matchRatingStatus,
  type RatingStatus,
  ratedValue,
  roundProbability,
} from '../../data/opportunityRating.ts'
import { currencyLabel } from '../../i18n/numbers.ts'
import { type TextKey, t, useT } from '../../i18n/texts.ts'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { withMaskLock } from '../../masks/frame/withMaskLock.tsx'
import { RatingStatusFooter } from '../../masks/ratingStatus/RatingStatusFooter.tsx'
import { BusinessPartnerPicker } from '../../pickers/BusinessPartnerPicker.tsx'
import { EnumPicker } from '../../pickers/EnumPicker.tsx'
import { enumerationText } from '../../pickers/enumerations.tsx'
import { GroupPicker } from '../../pickers/GroupPicker.tsx'
import { RatingStatusPicker, ratingStatusText } from '../../pickers/RatingStatusPicker.tsx'
import { AmountInput } from '../../ui/fields/AmountInput.tsx'
import { comingDateSections } from '../../ui/fields/dateSections.ts'
import { NumberInput, type NumberInputProps } from '../../ui/fields/NumberInput.tsx'
import { fields } from './opportunityFields.ts'

const {
  BusinessPartnerPickerField,
  ContactPickerField,
  CurrencyPickerField,
  DateField,
  EmployeePickerField,
  Field,
  MaskController,
  PickerField,
  ProjectPickerField,
  ProjectProcessPickerField,
} = fields

export const OpportunityTab = () => (
  <>
    <FormSection title="MASK.DESCRIPTION">
      <Field name="name" label="INPUTS.DESCRIPTION" layout="full" />
      <Field name="competitors" label="COMMON.COMPETITORS" layout="wide" />
      <DateField dateSections={comingDateSections} name="dateNextReview" label="COMMON.NEXT_REVIEW" clearable={false} />
      <DateField dateSections={comingDateSections} name="decisionDate" label="COMMON.DECISION_DATE" clearable={false} />
      <CurrencyPickerField name="currency" layout="half" />
      <AmountField name="value" label="COMMON.EXPECTED_SALES" />
      <AmountField name="expectedCosts" label="COMMON.EXPECTED_COST" />
      <AmountField name="orderValue" label="COMMON.ORDER_VALUE" />
      <Field name="note" label="INPUTS.NOTE" layout="full" multiline minRows={4} />
    </FormSection>
    <FormSection title="MASK.ASSIGNMENT">
      <BusinessPartnerPickerField
        name="businessPartner"
        label="COMMON.CUSTOMER"
        layout="wide"
        picker={<BusinessPartnerPicker favorites entities={['customer']} />}
      />
      <ContactPickerField name="contact" layout="wide" />
      <ProjectPickerField name="project" layout="firstWide" />
      <ProjectProcessPickerField name="projectProcess" layout="wide" />
      <PickerField
        name="kind"
        label="INPUTS.TICKET_KIND"
        layout="first"
        picker={<EnumPicker of="planningKind" />}
        toItem={(kind) => ({ id: kind ?? 0 })}
        fromItem={({ id }) => id}
        text={(kind) => enumerationText('planningKind', kind ?? 0)}
        empty={null}
      />
      <PickerField
        name="group"
        label="COMMON.GROUP"
        picker={<GroupPicker entity="salesOpportunityGroup" />}
        empty={null}
      />
    </FormSection>
    <FormSection title="INPUTS.INVOLVED">
      <EmployeePickerField name="user" label="INPUTS.RESPONSIBLE_PERSON" layout="wide" />
      <EmployeePickerField name="user2" label="INPUTS.RESPONSIBLE_PERSON_2" layout="wide" />
    </FormSection>
    <FormSection title="COMMON.STATE_OF_THINGS">
      <RatingField />
      <ProbabilityField />
      <PickerField
        name="status"
        label="INPUTS.STATUS"
        layout="long"
        picker={<EnumPicker of="salesOpportunityStatus" />}
        toItem={(id) => (id ? { id } : null)}
        fromItem={({ id }) => id}
        text={(status) => enumerationText('salesOpportunityStatus', status)}
      />
      <RatedValue />
    </FormSection>
  </>
)

const MaskAmountInput = withMaskLock(AmountInput)
const MaskPercentInput = withMaskLock((input: NumberInputProps) => (
  <NumberInput {...input} unit="%" maximumFractionDigits={0} step={10} min={0} max={100} />
))
const useCurrencyUnit = () => currencyLabel(useWatch({ name: 'currency' })) || '€'

function AmountField({ name, label }: { name: 'value' | 'expectedCosts' | 'orderValue'; label: TextKey }) {
  const unit = useCurrencyUnit()
  return (
    <MaskController
      name={name}
      render={({ field }) => (
        <MaskAmountInput {...field} className={layoutClass('half')} label={t(label)} unit={unit} />
      )}
    />
  )
}

/** Shows a named rating only while the probability matches it. */
function RatingField() {
  const probability = useWatch({ name: 'probabilityPercent' })
  const { setValue } = useFormContext()
  // Not an effect of the field: choosing the same rating again must also reset the probability.
  const rate = (rating: RatingStatus) => {
    for (const [name, value] of Object.entries(buildRatingUpdate(rating.id, rating.ratingValue)))
      setValue(name, value, { shouldDirty: true, shouldValidate: true })
    return rating
  }
  const shown = (rating: Parameters<typeof matchRatingStatus>[1]['value']) =>
    matchRatingStatus({ value: probability }, { value: rating })
  return (
    <PickerField
      name="ratingStatus"
      label="COMMON.RATED_STATUS"
      layout="long"
      picker={<RatingStatusPicker />}
      footer={<RatingStatusFooter />}
      toItem={shown}
      fromItem={rate}
      text={(rating) => {
        const chosen = shown(rating)
        return chosen && ratingStatusText(chosen)
      }}
      empty={null}
    />
  )
}

function ProbabilityField() {
  const found = useRef<number>(undefined)
  const { getValues, setValue } = useFormContext()
  return (
    <MaskController
      name="probabilityPercent"
      render={({ field }) => (
        <MaskPercentInput
          {...field}
          label={t('COMMON.EVALUATION')}
          onFocus={() => {
            found.current = field.value
          }}
          onBlur={() => {
            field.onBlur()
            // An empty probability becomes 0, because the server would take it for 100 percent.
            if (field.value === found.current) return
            const probability = roundProbability(field.value ?? 0)
            field.onChange(probability)
            const rating: RatingStatus | null = getValues('ratingStatus')
            if (rating && rating.ratingValue !== probability) setValue('ratingStatus', null, { shouldDirty: true })
          }}
        />
      )}
    />
  )
}

function RatedValue() {
  const t = useT()
  const [value, probability] = useWatch({ name: ['value', 'probabilityPercent'] })
  return (
    <AmountInput disabled label={t('COMMON.RATED')} unit={useCurrencyUnit()} value={ratedValue(value, probability)} />
  )
}
