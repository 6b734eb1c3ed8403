import type { EntityJsonSchema } from '../../data/jsonSchemas.tsx'
import { t } from '../../i18n/texts.ts'
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { joinEffects } from '../../masks/record/fieldEffects.ts'
import { type FormDefinition, withRecordRules } from '../../masks/record/form.ts'
import { partnerOfProject, partnerRules } from '../../masks/record/linkedRecords.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { type DocumentKind, documentKinds } from '../../model/documentKinds.ts'
import { recordKinds } from '../../model/kinds.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { PositionsEditor } from '../positions/PositionsEditor.tsx'
import { DocumentActions } from './DocumentActions.tsx'
import { DocumentFrame, DocumentNotice, isWritable } from './DocumentFrame.tsx'
import { DocumentMenu } from './DocumentMenu.tsx'
import { DraftProvider } from './DraftContext.tsx'
import { MAX_NUMBER } from './documentOperations.ts'
import { headFields } from './documentShapes.ts'
import { documentTitle } from './documentTitle.ts'
import { PaperTab } from './paper/PaperTab.tsx'
import { fieldOfError, useSaveDocument } from './saving.ts'
import { BaseDataTab } from './sections/BaseDataTab.tsx'
import { TextTab } from './sections/TextTab.tsx'
import { useDocumentSource } from './useDocumentSource.tsx'

const PARTNER = 'businessPartnerContactCombined.businessPartner'
const CONTACT = 'businessPartnerContactCombined.contact'

/** The company of the document and its additional addresses. */
const addresses = [
  partnerRules({
    partner: PARTNER,
    contact: CONTACT,
    partnerId: 'businessPartnerId',
    contactId: 'contactId',
    partnerType: { to: 'businessPartnerType', empty: 'LIEFERANT' },
  }),
  ...[1, 2, 3].map((n) =>
    partnerRules({
      partner: `additionalAddress${n}.businessPartner`,
      contact: `additionalAddress${n}.contact`,
      partnerId: `additionalAddress${n}CompanyId`,
      contactId: `additionalAddress${n}ContactId`,
      partnerType: { to: `additionalAddress${n}CompanyType`, empty: 'LIEFERANT' },
    }),
  ),
]

const common = {
  startsIn: 'note',
  attachments: 'erpAttachmentList',
  takesFiles: isWritable,
  subTitle: ({ note }) => note ?? '',
  takeOver: false,
  useSource: useDocumentSource,
  useSave: useSaveDocument,
  Actions: DocumentActions,
  Menu: DocumentMenu,
  Notice: DocumentNotice,
  Frame: DocumentFrame,
  read: (document) => ({
    ...document,
    erpAttachmentList: document.erpAttachmentList?.map((file: FormValues) => ({
      ...file,
      fileName: file.fileInfos?.fileEntityFilename ?? file.fileName,
      date: file.updateTime,
    })),
  }),
  idLinks: {
    ...Object.assign({}, ...addresses.map(({ idLinks }) => idLinks)),
    paymentKind: { to: 'paymentId', empty: 0 },
    currency: { to: 'currencyId', empty: 0 },
    user: { to: 'userId', empty: 0 },
    user2: { to: 'user2Id', empty: 0 },
    priceGroup: { to: 'priceGroupId' },
    project: { to: 'projectId', empty: 0 },
    deliveryKind: { to: 'deliveryKindId', empty: 0 },
    partialInvoiceLogic: { to: 'partialInvoiceLogicId', empty: 0 },
    bankDetails: { to: 'bankDetailsId', empty: 0 },
  },
  effects: joinEffects(...addresses.map(({ effects }) => effects), {
    [PARTNER]: () => ({ bankDetails: null }),
    costCenter: (costCenter) => ({ costCenterNumber: costCenter?.number }),
    // A document keeps its company when it gets another project.
    project: (project, _previous, change) => partnerOfProject(project, null, change, PARTNER),
  }),
} satisfies Partial<FormDefinition>

/** Relaxes the schema: the server assigns numbers itself, and only the cost centre's number is sent. */
function withoutNumbers(schema: EntityJsonSchema): EntityJsonSchema {
  const { costCenter: _, ...properties } = schema.properties
  const { number, contractNumber, deliveryNoteNumber } = properties
  return {
    ...schema,
    properties: {
      ...properties,
      ...(number && { number: { ...number, type: ['number', 'null'] } }),
      // Some servers store the contract number as a text.
      ...(contractNumber && { contractNumber: { ...contractNumber, type: ['number', 'string', 'null'] } }),
      ...(deliveryNoteNumber && { deliveryNoteNumber: { ...deliveryNoteNumber, type: ['string', 'null'] } }),
    },
  }
}

const formOf = (kind: DocumentKind): FormDefinition => {
  const { number } = recordKinds[kind]
  return withRecordRules({
    ...common,
    entity: kind,
    fields: headFields[kind],
    title: (document) => documentTitle(kind, document),
    relaxed: withoutNumbers,
    check: (values) => ({
      [PARTNER]: !values.businessPartnerId && t('ERROR.FIELD_REQUIRED'),
      [number]: values[number] > MAX_NUMBER && t('ERROR.TOO_BIG_NUMBER', { value: MAX_NUMBER + 1 }),
    }),
    fieldOfError: (error) => fieldOfError(kind, error),
    firstTab: 'miscellaneous',
    tabs: [
      { value: 'general', label: 'ERP.SIMPLE_MODE', content: PaperTab, needsRoom: true },
      { value: 'miscellaneous', label: 'ERP.BASE_DATA', content: BaseDataTab },
      { value: 'text', label: 'MASK.TEXT', content: TextTab },
      { value: 'positions', label: 'MASK.POSITIONS', content: PositionsEditor },
      'attachments',
      'history',
    ],
  })
}

const forms = Object.fromEntries(documentKinds.map((kind) => [kind, formOf(kind)])) as Record<
  DocumentKind,
  FormDefinition
>

/** The form of all documents that the server calculates during editing. */
export function TradeDocumentMask(props: MaskProps) {
  const kind = props.entity as DocumentKind
  return (
    <DraftProvider kind={kind}>
      <DefinedMask form={forms[kind]} {...props} />
    </DraftProvider>
  )
}
