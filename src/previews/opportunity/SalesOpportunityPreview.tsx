import { useFormState, useWatch } from 'react-hook-form'
import { currencyLabel } from '../../i18n/numbers.ts'
import { useMask } from '../../masks/mask.tsx'
import { InfoCard, InfoCards } from '../../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../../masks/preview/PreviewForm.tsx'
import { PreviewHistory } from '../../masks/preview/PreviewHistory.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { projectWithStep } from '../../masks/record/linkedRecords.ts'
import { isNewEntry } from '../../masks/record/recordLists.ts'
import type { FormValues } from '../../masks/record/values.ts'
import type { DataShape } from '../../model/fields.ts'
import { BusinessPartnerPicker } from '../../pickers/BusinessPartnerPicker.tsx'
import { enumerationText } from '../../pickers/enumerations.tsx'
import { customerWithContact, opportunityRecord } from '../../records/salesOpportunity.ts'
import { wholeAmount } from '../../ui/fields/AmountInput.tsx'
import { comingDateSections } from '../../ui/fields/dateSections.ts'
import type { PreviewProps } from '../../ui/screens/screens.tsx'
import { ContactCard } from '../parts.tsx'
import { EvaluationForm } from './EvaluationForm.tsx'

const fields = {
  id: null,
  name: null,
  note: null,
  description: null,
  ...customerWithContact,
  ...projectWithStep,
  probabilityPercent: null,
  ratingStatus: { id: null, name: null, ratingValue: null },
  ratingStatusId: null,
  status: null,
  ratings: [{ id: null, comment: null }],
  dateNextReview: null,
  decisionDate: null,
  value: null,
  currency: { id: null, name: null },
  kind: null,
  group: { id: null, name: null },
} as const satisfies DataShape<'salesOpportunities'>

const { DateField, BusinessPartnerPickerField, ProjectPickerField, PickerField, InfoField, PreviewRichTextInput } =
  fieldsOf(fields)
/** The server logs each rating itself, so only new comments are sent. */
const relations = ({ ratings }: FormValues) =>
  ratings?.some(isNewEntry) ? { ratings: { set: ratings.filter(isNewEntry) } } : undefined
export const SalesOpportunityPreview = (props: PreviewProps) => (
  <PreviewForm {...props} record={opportunityRecord} fields={fields} title="name" relations={relations}>
    <InfoCards hasLongNames>
      <BusinessPartnerPickerField
        name="businessPartner"
        layout="full"
        label="COMMON.CUSTOMER"
        picker={<BusinessPartnerPicker favorites entities={['customer']} />}
      />
      <ContactCard />
      <ProjectPickerField name="project" layout="full" />
      <PickerField
        name="probabilityPercent"
        label="COMMON.EVALUATION"
        picker={<EvaluationForm />}
        text={(percent?: number | null) => percent !== undefined && `${percent ?? 100} %`}
      />
      <DateField
        dateSections={comingDateSections}
        name="dateNextReview"
        label="COMMON.NEXT_REVIEW"
        withTime={false}
        clearable={false}
      />
      <DateField
        dateSections={comingDateSections}
        name="decisionDate"
        label="COMMON.DECISION_DATE"
        withTime={false}
        clearable={false}
      />
      <Amounts />
      <InfoField name="kind" label="COMMON.KIND" text={(kind) => enumerationText('planningKind', kind || 0)} />
      <InfoField name="group" label="COMMON.GROUP" text={(group) => group?.name} />
    </InfoCards>
    <Texts />
    <PreviewHistory />
  </PreviewForm>
)

/** The expected sales, and their value weighted by probability. */
function Amounts() {
  const [value, probability, currency] = useWatch({ name: ['value', 'probabilityPercent', 'currency'] })
  const isRated = value !== undefined && probability !== undefined
  // Rounded to whole units, because the amounts are estimates.
  const amount = (value: number) => `${wholeAmount(value)} ${currencyLabel(currency)}`
  return (
    <>
      <InfoCard label="COMMON.EXPECTED_SALES">{value === undefined ? value : amount(value ?? 0)}</InfoCard>
      <InfoCard label="COMMON.RATED">
        {isRated ? amount(((value ?? 0) * (probability ?? 100)) / 100) : undefined}
      </InfoCard>
    </>
  )
}

/** Hidden if several opportunities are selected. Only other programs write a description beside the note. */
function Texts() {
  const { defaultValues } = useFormState()
  if (!useMask().objectType) return null
  return (
    <>
      <PreviewRichTextInput name="note" label="INPUTS.NOTE" mode="text" />
      {!!defaultValues?.description && <PreviewRichTextInput name="description" mode="text" />}
    </>
  )
}
