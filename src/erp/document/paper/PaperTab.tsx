import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../../../data/request.ts'
import { useT } from '../../../i18n/texts.ts'
import { PlaceholderContext } from '../../../masks/fields/binding.tsx'
import { useMayEdit } from '../../../masks/mask.tsx'
import { InfoCard } from '../../../masks/preview/InfoCards.tsx'
import { StoredText } from '../../../masks/preview/StoredText.tsx'
import { recordKinds } from '../../../model/kinds.ts'
import { businessPartnerEntity } from '../../../model/objectTypes.ts'
import { pastDateSections } from '../../../ui/fields/dateSections.ts'
import { PositionsEditor } from '../../positions/PositionsEditor.tsx'
import { CompanyLogoUpload } from '../../report/CompanyLogoUpload.tsx'
import { paperAddress, paperTitle } from '../../report/reportTexts.ts'
import { SignatureOnPaper } from '../../signature/SignatureField.tsx'
import { useSender } from '../../useSender.ts'
import { useDocumentLock } from '../DocumentFrame.tsx'
import { useDocumentContext } from '../DraftContext.tsx'
import { Addresses } from '../sections/AddressesSection.tsx'
import { tradeDocumentFields } from '../sections/sectionFields.ts'
import { type PaperText, PaperTextField } from '../sections/TextTab.tsx'
import { Editable } from './Editable.tsx'
import css from './paper.module.css'

const { DateField, EmployeePickerField, ProjectPickerField } = tradeDocumentFields

const columns = ['number', 'longtext', 'amount', 'unit', 'singlePriceNet', 'discount', 'totalPriceNet']

/** The document as it is printed, with editable texts. The paper is white in the dark theme, too. */
export const PaperTab = () => (
  <article className={css.paper} data-theme="light">
    <Letterhead />
    <Address />
    <Heading />
    <Facts />
    <Text name="rtfHeadText" />
    <PositionsEditor allowedColumns={columns} />
    <Text name="rtfFooterText" />
    {useDocumentContext().kind === 'deliveryNote' && <SignatureOnPaper />}
  </article>
)

function Letterhead() {
  const { isReadOnly } = useDocumentLock()
  const mayEdit = useMayEdit()
  return (
    <div className={css.letterhead}>
      <CompanyLogoUpload disabled={isReadOnly || !mayEdit} />
    </div>
  )
}

function Address() {
  const { kind } = useDocumentContext()
  const address = useWatch({ compute: (document) => paperAddress(kind, document) })
  return (
    <Editable
      edit={
        <div className={css.addresses}>
          <Addresses />
        </div>
      }
    >
      <p className={css.sender}>{useSender().sender}</p>
      <p className={css.address}>{address}</p>
    </Editable>
  )
}

function Heading() {
  const { kind } = useDocumentContext()
  return <h2 className={css.heading}>{useWatch({ compute: (document) => paperTitle(kind, document) })}</h2>
}

function Facts() {
  const t = useT()
  const { kind } = useDocumentContext()
  const [businessPartnerType, partner] = useWatch({
    name: ['businessPartnerType', 'businessPartnerContactCombined.businessPartner'],
  })
  return (
    <PlaceholderContext value={dash}>
      <div className={css.facts} data-fields="quiet">
        <InfoCard
          label={
            businessPartnerEntity({ businessPartnerType }) === 'customer'
              ? 'INPUTS.CLIENT_NUMBER'
              : 'INPUTS.SUPPLIER_NUMBER'
          }
        >
          {partner?.data?.number}
        </InfoCard>
        <EmployeePickerField name="user" label="COMMON.PERSON" empty={undefined} />
        <ProjectPickerField
          name="project"
          number={undefined}
          text={(project: AnyRecord | null) => [project?.number, project?.name].filter(Boolean).join(' | ')}
        />
        <DateField
          dateSections={pastDateSections}
          name={recordKinds[kind].date as 'date'}
          label={{ text: t('COMMON.DATE') }}
          clearable={false}
        />
      </div>
    </PlaceholderContext>
  )
}

/** Shown in place of an empty value. */
const dash = () => '-'

function Text({ name }: { name: PaperText }) {
  const text: string | null = useWatch({ name })
  return (
    <Editable edit={<PaperTextField autoFocus name={name} />}>
      <StoredText value={text ?? ''} className={css.text} />
    </Editable>
  )
}
