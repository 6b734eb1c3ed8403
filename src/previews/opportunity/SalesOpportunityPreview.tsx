import { useWatch } from 'react-hook-form'
import { currencyLabel, formatNumber } from '../../i18n/numbers.ts'
import { fieldsOf } from '../../masks/fieldsOf.ts'
import { mainContactOf, partnerWithContact } from '../../masks/linkedRecords.ts'
import { InfoCard, InfoCards, InfoField } from '../../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../../masks/preview/PreviewForm.tsx'
import { PreviewHistory } from '../../masks/preview/PreviewHistory.tsx'
import type { FormValues } from '../../masks/values.ts'
import { BusinessPartnerPicker } from '../../pickers/BusinessPartnerPicker.tsx'
import { enumerationText } from '../../pickers/enumerations.tsx'
import type { PreviewProps } from '../../ui/screens.tsx'
import { ContactCard, projectOnly } from '../parts.tsx'
import { EvaluationForm } from './EvaluationForm.tsx'

const { businessPartner, businessPartnerId, contact, contactId } = partnerWithContact
const fields = {
  id: null,
  name: null,
  businessPartner,
  businessPartnerId,
  contact,
  contactId,
  ...projectOnly.fields,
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
  creator: { id: null },
} as const

const { DateField, BusinessPartnerPickerField, ProjectPickerField, PickerField } = fieldsOf(fields)
const idLinks = {
  businessPartner: { to: 'businessPartnerId', empty: 0 },
  contact: { to: 'contactId', empty: 0 },
  ...projectOnly.idLinks,
} as const
const effects = { businessPartner: (linked: FormValues | null) => ({ contact: mainContactOf(linked) }) }
/** The server notes each evaluation itself; only what somebody says to it is sent. */
const relations = ({ ratings }: FormValues) => ratings && { ratings: { set: ratings } }

export const SalesOpportunityPreview = (props: PreviewProps) => (
  <PreviewForm {...props} fields={fields} title="name" idLinks={idLinks} effects={effects} relations={relations}>
    <InfoCards>
      <BusinessPartnerPickerField
        name="businessPartner"
        picker={<BusinessPartnerPicker favorites entities={['customer']} />}
      />
      <ContactCard />
      <ProjectPickerField name="project" />
      <PickerField
        name="probabilityPercent"
        label="COMMON.EVALUATION"
        picker={<EvaluationForm />}
        text={(percent?: number | null) => percent !== undefined && `${percent ?? 100} %`}
      />
      <DateField name="dateNextReview" label="COMMON.NEXT_REVIEW" withTime={false} />
      <DateField name="decisionDate" label="COMMON.DECISION_DATE" withTime={false} />
      <Amounts />
      <InfoField name="kind" label="COMMON.KIND" text={(kind) => enumerationText('planningKind', kind || 0)} />
      <InfoField name="group" label="COMMON.GROUP" text={(group) => group?.name} />
    </InfoCards>
    <PreviewHistory />
  </PreviewForm>
)

/** What is expected, and what that is worth by its chances. */
function Amounts() {
  const [value, probability, currency] = useWatch({ name: ['value', 'probabilityPercent', 'currency'] })
  const isRated = value !== undefined && probability !== undefined
  // In whole units: these are estimates.
  const amount = (value: number) => `${formatNumber(Math.trunc(value), { maximum: 0 })},- ${currencyLabel(currency)}`
  return (
    <>
      <InfoCard label="COMMON.EXPECTED_SALES">{value === undefined ? value : amount(value ?? 0)}</InfoCard>
      <InfoCard label="COMMON.RATED">
        {isRated ? amount(((value ?? 0) * (probability ?? 100)) / 100) : undefined}
      </InfoCard>
    </>
  )
}
