/*
 * Shows a production order as locked information cards. PreviewForm gets the field shape, and the
 * cards built from the same shape read their values by name. Small text functions turn people,
 * days, amounts and the article into readable lines. The lock wraps the cards, so the picker
 * fields among them are covered too.
 */
import { formatNumber, MOST_DECIMALS } from '../i18n/numbers.ts'
import { MaskLockProvider } from '../masks/frame/MaskLockProvider.tsx'
import { InfoCards } from '../masks/preview/InfoCards.tsx'
import { PreviewForm } from '../masks/preview/PreviewForm.tsx'
import { fieldsOf } from '../masks/record/fieldsOf.ts'
import { partnerWithContact, projectOnly } from '../masks/record/linkedRecords.ts'
import type { DataShape } from '../model/fields.ts'
import type { PreviewProps } from '../ui/screens/screens.tsx'
import { dayText, person, personText } from './parts.tsx'

/**
 * The article needs both number and name, because its card joins them with a bar after dropping
 * empty parts: 'A10' and 'Shelf' become 'A10 | Shelf', and a missing number leaves 'Shelf'.
 * Without an article the text function passes the empty value on.
 */
const fields = {
  id: null,
  note: null,
  number: null,
  editor: person,
  article: { id: null, name: null, number: null },
  targetAmount: null,
  actualAmount: null,
  productionDate: null,
  finishedDate: null,
  ...partnerWithContact,
  ...projectOnly,
} as const satisfies DataShape<'productionContract'>

const { BusinessPartnerPickerField, ContactPickerField, ProjectPickerField, InfoField } = fieldsOf(fields)

/** Read-only, because production orders are edited in another program. They have no files. */
export const ProductionContractPreview = (props: PreviewProps) => (
  <PreviewForm {...props} fields={fields} title="note" isTitleFixed>
    <MaskLockProvider forceLock>
      <InfoCards hasLongNames>
        <InfoField name="number" label="FIELDS.number" />
        <InfoField name="editor" label="COMMON.EDITOR" text={personText} />
        <InfoField
          name="article"
          label="COMMON.ARTICLE"
          layout="full"
          text={(article) => article && [article.number, article.name].filter(Boolean).join(' | ')}
        />
        <InfoField name="targetAmount" label="COMMON.TARGET_AMOUNT" text={amount} />
        <InfoField name="actualAmount" label="COMMON.ACTUAL_AMOUNT" text={amount} />
        <InfoField name="productionDate" label="FIELDS.productionDate" text={dayText} />
        <InfoField name="finishedDate" label="COMMON.FINISHED_DATE" text={dayText} />
        <BusinessPartnerPickerField name="businessPartner" layout="full" />
        <ContactPickerField name="contact" />
        <ProjectPickerField name="project" layout="full" />
      </InfoCards>
    </MaskLockProvider>
  </PreviewForm>
)

/**
 * Shared by target and actual amount, so both are rounded alike. Whole numbers get no forced
 * decimals, as the minimum is 0.
 */
const amount = (value: number | null) => formatNumber(value, { minimum: 0, maximum: MOST_DECIMALS })
