import type { DocumentKind } from '../../model/documentKinds.ts'
import type { DataShape, Known } from '../../model/fields.ts'
import type { InputType } from '../../model/server/inputs.ts'
import type { BusinessPartnerEntity } from '../../pickers/BusinessPartnerPicker.tsx'

const user = { id: null, displayName: null, eMail: null, phoneNumber: null, shortName: null } as const
const named = { id: null, name: null } as const
const account = { id: null, name: null, number: null } as const
const customField = { key: null, value: null } as const
const company = {
  id: null,
  number: null,
  name: null,
  street: null,
  city: null,
  postalCode: null,
  website: null,
} as const
const partner = {
  businessPartner: { id: null, businessPartnerType: null, data: { customer: company, supplier: company } },
  contact: {
    id: null,
    displayName: null,
    name: null,
    firstName: null,
    role: null,
    layedOff: null,
    salutation: { id: null, isFemale: null, isMale: null },
    phoneNumber: null,
    eMail: null,
    businessPartnerId: null,
    businessPartnerType: null,
  },
} as const
const shownFile = {
  fileEntityFilename: null,
  downloadUrl: null,
  previewUrl: null,
  previewMimeType: null,
  downloadMimeType: null,
} as const

const basicPosition = {
  id: null,
  positionKind: null,
  articleId: null,
  number: null,
  longtext: null,
  amount: null,
  orderAmount: null,
  unit: null,
  shortText: null,
  internalText: null,
  vat: null,
  measurement: null,
  weight: null,
  singleWeight: null,
  amoundPalettes: null,
  amountCarton: null,
  amountVe: null,
  factor: null,
  articleNumber: null,
  process: null,
  index: null,
  singlePriceNet: null,
  totalPriceNet: null,
  discount: null,
  originalId: null,
} as const

const fullPosition = {
  ...basicPosition,
  ledgerAccount: account,
  ledgerAccountNumber: null,
  costAccountEntity: account,
  costAccount: null,
  costCenter1: account,
  costCenter1Number: null,
  width: null,
  volume: null,
  totalVolume: null,
  length: null,
  purchasePriceSurcharge: null,
  minutePrice: null,
  startTime: null,
  endTime: null,
  article: account,
  dispositionStart: null,
  dispositionEnd: null,
  ownArticleNumber: null,
  deliveryDate: null,
  actualDeliveryDate: null,
  manufacturerNumber: null,
  supplierId: null,
  supplier: named,
  responsibleUser: user,
  editorUserId: null,
  posId: null,
  partsListAmount: null,
  partsListType: null,
  localId: null,
  customFieldList: [customField],
} as const

const pricedPosition = {
  ...fullPosition,
  totalPriceGross: null,
  singlePriceGross: null,
  insteadOfTotalPrice: null,
  purchasePrice: null,
  rohertrag: null,
} as const

const commonHead = {
  currency: named,
  currencyId: null,
  note: null,
  number: null,
  status1: null,
  updateTime: null,
  date: null,
  rtfHeadText: null,
  rtfFooterText: null,
  userId: null,
  user,
  user2Id: null,
  user2: user,
  outgoingDeliveryDate: null,
  ourSign: null,
  yourSign: null,
  projectId: null,
  project: { ...account, customer: named },
  costCenter: account,
  costCenterId: null,
  businessPartnerContactCombined: partner,
  businessPartnerId: null,
  businessPartnerType: null,
  businessPartnerText: null,
  contactId: null,
  frozen: null,
  serviceStartDate: null,
  serviceEndDate: null,
  erpAttachmentList: [
    {
      id: null,
      fileName: null,
      fileExtension: null,
      lastModificationDate: null,
      updateTime: null,
      originalFileName: null,
      fileInfos: { fileSize: null, ...shownFile },
      user,
    },
  ],
  archivePdf: {
    id: null,
    downloadUrl: null,
    mimeType: null,
    xML: null,
    fileInfos: { ...shownFile, fileServiceProviderInfos: { id: null, fileName: null, mimeType: null, fspUrl: null } },
  },
} as const

const salesHead = {
  ...commonHead,
  additionalAddress1: partner,
  additionalAddress1CompanyId: null,
  additionalAddress1CompanyType: null,
  additionalAddress1ContactId: null,
  additionalAddress1Text: null,
  additionalAddress2: partner,
  additionalAddress2CompanyId: null,
  additionalAddress2CompanyType: null,
  additionalAddress2ContactId: null,
  additionalAddress2Text: null,
  additionalAddress3: partner,
  additionalAddress3CompanyId: null,
  additionalAddress3CompanyType: null,
  additionalAddress3ContactId: null,
  additionalAddress3Text: null,
  paymentKind: { id: null, note: null },
  paymentId: null,
  paymentDeadline: null,
  skonto: null,
  skontoDurationDays: null,
  deliveryKind: { id: null, text: null },
  bankDetails: { id: null, name: null, bic: null, iban: null },
  language: named,
  contractStartDate: null,
  priceGroup: { id: null, name: null, isGrossPrice: null },
  priceGroupId: null,
} as const

const value = { value: null } as const
const secondDiscount = { skonto2: null, skontoDurationDays2: null } as const
const closed = { isClosed: null } as const
const delivery = { deliveryKindId: null, bankDetailsId: null, releaseInformation: { releaseNeeded: null } } as const
const disposition = { dispositionStart: null, dispositionEnd: null } as const
const partialInvoices = { partialInvoiceLogicId: null, partialInvoiceLogic: named } as const

const shape =
  <E extends DocumentKind>(_kind: E) =>
  <const S extends DataShape<E>>(fields: S & Known<E, S>) =>
    fields

/** The fields of the document's head that each kind loads. */
export const headFields = {
  calculation: shape('calculation')({ ...salesHead, ...value, ...closed, ...disposition, validUntilDate: null }),
  offer: shape('offer')({
    ...salesHead,
    ...value,
    ...secondDiscount,
    ...closed,
    ...delivery,
    ...disposition,
    ...partialInvoices,
    validUntilDate: null,
  }),
  contract: shape('contract')({
    ...salesHead,
    ...value,
    ...secondDiscount,
    ...closed,
    ...delivery,
    ...disposition,
    ...partialInvoices,
    contractDate: null,
    contractNumber: null,
  }),
  order: shape('order')({ ...salesHead, ...value, ...secondDiscount, ...closed, ...delivery, ...disposition }),
  demand: shape('demand')({ ...salesHead, ...value, ...closed }),
  deliveryNote: shape('deliveryNote')({
    ...salesHead,
    ...closed,
    ...delivery,
    signature: {
      id: null,
      name: null,
      fileType: null,
      info1: null,
      info2: null,
      fileInfos: { fileSize: null, ...shownFile },
    },
  }),
  inboundDeliveryNote: shape('inboundDeliveryNote')({
    ...commonHead,
    ...closed,
    language: named,
    inboundDeliveryNoteKind: null,
    deliveryDate: null,
    deliveryNoteNumber: null,
  }),
  invoice: shape('invoice')({ ...salesHead, ...value, ...secondDiscount, ...delivery, paid: null, ra: null }),
} as const satisfies Record<DocumentKind, object>

export const positionFields = {
  calculation: pricedPosition,
  offer: pricedPosition,
  contract: pricedPosition,
  order: pricedPosition,
  demand: pricedPosition,
  deliveryNote: fullPosition,
  inboundDeliveryNote: {
    ...basicPosition,
    costCenterId: null,
    projectId: null,
    costAccount: null,
    responsibleUser: user,
  },
  invoice: pricedPosition,
} as const satisfies Record<DocumentKind, object>

interface KindRules {
  /** Name and type of the argument in the server's operation that changes a head. */
  argument: readonly [name: string, type: InputType]
  /** The kinds of companies that the document can be for. The more usual one comes first. */
  partners: readonly BusinessPartnerEntity[]
}

export const kindRules: Record<DocumentKind, KindRules> = {
  calculation: { argument: ['kalkulation', 'InputKalkulation'], partners: ['customer'] },
  offer: { argument: ['angebot', 'InputAngebot'], partners: ['customer'] },
  contract: { argument: ['auftrag', 'InputAuftrag'], partners: ['customer'] },
  order: { argument: ['bestellung', 'InputBestellung'], partners: ['supplier'] },
  demand: { argument: ['bedarf', 'InputBedarfsanforderung'], partners: ['supplier'] },
  deliveryNote: { argument: ['lieferschein', 'InputLieferschein'], partners: ['customer', 'supplier'] },
  inboundDeliveryNote: {
    argument: ['eingangslieferschein', 'InputEingangslieferschein'],
    partners: ['supplier', 'customer'],
  },
  invoice: { argument: ['rechnung', 'InputRechnung'], partners: ['customer'] },
}
