import type { DocumentKind } from './documentKinds.ts'
import type { Entities, EntityType } from './index.ts'
import type { ObjectType } from './server/objectTypeNames.ts'

export interface KindDescription<Field = string> {
  /**
   * The server's name of the kind in its general operations. Null for mails in a mailbox, which are not records yet.
   */
  objectType: ObjectType | null
  /**
   * The heading in menus. Topics can be copied between kinds of CRM, and between kinds of DMS. The home page counts the
   * records of CRM, DMS and ERP.
   */
  group: 'CRM' | 'DMS' | 'ERP' | 'accounting' | 'base data' | 'general' | 'templates'
  /** The date field that limits a list to a period. Null if older records are equally relevant. */
  date: Field | null
  /** The field of the user to whom the record belongs. */
  user: Field | null
  /** The field with a one-line description. */
  text: Field
  /**
   * The field with the name or title. A record without it is never saved, whatever the server's schema says. Null if the
   * kind needs none, such as documents, which have a file.
   */
  name: Field | null
  /** Lists only delete records of finished kinds. The forms of all others say that they are under construction. */
  isFinished: boolean
  /** The server's name of the kind in `duplicateEntity`; null if it cannot copy it. */
  copiedAs: 'TASK' | 'APPOINTMENT' | 'CALL_MEMO' | 'NOTE' | 'SALES_OPPORTUNITY' | null
  /** Whether another record can take over the company, people and project. */
  startsOthers: boolean
  /** The list shows records of another entity. */
  listedAs?: { entity: EntityType; date: string }

  // Only for trade documents:
  /** The field with the document number that users know. */
  number?: Field
  /** Whether it belongs to purchasing instead of sales. */
  isPurchase?: boolean
  /** The kinds that the server can convert it to, besides a copy. Without any it cannot be copied either. */
  convertsTo?: readonly DocumentKind[]
}
type TradeDescription<Field> = Required<Omit<KindDescription<Field>, 'listedAs'>> & { date: Field }
type FieldOf<E extends EntityType> = keyof Entities[E]['fields'] & string

const usual = { date: 'date', user: 'user', isFinished: true, copiedAs: null, startsOthers: false } as const
const activity = { ...usual, group: 'CRM', text: 'title', name: 'title', startsOthers: true } as const
const paper = { ...usual, group: 'DMS', text: 'note', name: null, startsOthers: true } as const
const sale = { ...usual, group: 'ERP', text: 'note', name: 'note', number: 'number', isPurchase: false } as const
const purchase = { ...sale, isPurchase: true, convertsTo: [] } as const
const undated = { ...usual, date: null, user: null, text: 'name', name: 'name' } as const

/**
 * All kinds of records that have a list. Other tables are derived from this one, or their type requires an entry for
 * each kind.
 */
export const recordKinds = {
  task: { ...activity, objectType: 'AUFGABE', copiedAs: 'TASK' },
  note: { ...activity, objectType: 'NOTIZ', copiedAs: 'NOTE' },
  callMemo: { ...activity, objectType: 'TELEFONAT', copiedAs: 'CALL_MEMO' },
  appointment: { ...activity, objectType: 'TERMIN', copiedAs: 'APPOINTMENT', date: 'startDate' },
  checkList: { ...activity, objectType: 'CHECKLISTEN', isFinished: false },
  ticket: { ...activity, objectType: 'TICKET', date: 'followUpDate', user: 'editor1', startsOthers: false },
  salesOpportunities: {
    ...activity,
    objectType: 'VERKAUFSCHANCE',
    copiedAs: 'SALES_OPPORTUNITY',
    date: null,
    text: 'name',
    name: 'name',
    startsOthers: false,
  },

  document: { ...paper, objectType: 'DOKUMENT' },
  letter: { ...paper, objectType: 'BRIEF' },
  eMail: { ...paper, objectType: 'E_MAIL', text: 'subject' },
  visitationReport: { ...paper, objectType: 'BESUCHSBERICHT', name: 'topic', date: 'startTime', isFinished: false },
  mailboxContent: {
    ...paper,
    objectType: null,
    user: null,
    text: 'title',
    isFinished: false,
    startsOthers: false,
  },

  calculation: { ...sale, objectType: 'KALKULATION', convertsTo: ['offer', 'deliveryNote', 'invoice'] },
  offer: { ...sale, objectType: 'ANGEBOT', convertsTo: ['contract', 'calculation', 'invoice'] },
  contract: {
    ...sale,
    objectType: 'AUFTRAG',
    number: 'contractNumber',
    date: 'contractDate',
    convertsTo: ['offer', 'calculation', 'invoice'],
  },
  deliveryNote: { ...sale, objectType: 'LIEFERSCHEIN', convertsTo: ['offer', 'calculation', 'invoice'] },
  invoice: { ...sale, objectType: 'RECHNUNG', convertsTo: ['offer', 'calculation', 'deliveryNote'] },
  demand: { ...purchase, objectType: 'BEDARFSANFORDERUNG' },
  order: { ...purchase, objectType: 'BESTELLUNG' },
  inboundDeliveryNote: { ...purchase, objectType: 'EINGANGSLIEFERSCHEIN' },
  inboundInvoice: {
    ...usual,
    objectType: 'RECHNUNGSEINGAENGE',
    group: 'ERP',
    text: 'note',
    name: null,
    listedAs: { entity: 'reViewModel', date: 'invoiceDate' },
  },
  productionContract: {
    ...undated,
    objectType: 'PRODUKTIONSAUFTRAG',
    group: 'ERP',
    text: 'note',
    name: null,
    isFinished: false,
  },

  // This list has no filters.
  ra: { ...undated, objectType: 'RA', group: 'accounting', text: 'note', name: null },
  travelExpenses: {
    ...usual,
    objectType: 'REISEKOSTENABRECHNUNG',
    group: 'accounting',
    text: 'note',
    name: null,
    isFinished: false,
  },
  travelReceipts: {
    ...usual,
    objectType: 'REISEKOSTENBELEG',
    group: 'accounting',
    user: null,
    text: 'description',
    name: 'description',
  },

  customer: { ...undated, objectType: 'KUNDE', group: 'base data', startsOthers: true },
  supplier: { ...undated, objectType: 'LIEFERANT', group: 'base data', startsOthers: true },
  project: { ...undated, objectType: 'PROJEKT', group: 'base data', startsOthers: true },
  article: { ...undated, objectType: 'ARTIKEL', group: 'base data' },

  textBuildingBlock: { ...undated, objectType: 'TEXTBAUSTEIN', group: 'general' },
  eMailTemplate: { ...undated, objectType: 'E_MAIL_VORLAGE_3', group: 'templates' },
  eMailSignature: { ...undated, objectType: 'E_MAIL_SIGNATUR', group: 'templates' },
  wordDocumentTemplate: {
    ...undated,
    objectType: 'WORD_DOCUMENT_TEMPLATE',
    group: 'templates',
    text: 'title',
    name: null,
    isFinished: false,
    startsOthers: true,
  },
  wordLetterTemplate: {
    ...undated,
    objectType: 'WORD_LETTER_TEMPLATE',
    group: 'templates',
    text: 'title',
    name: null,
    isFinished: false,
    startsOthers: true,
  },
} as const satisfies { [E in DocumentKind]: TradeDescription<FieldOf<E>> } & {
  [E in EntityType]?: KindDescription<FieldOf<E>>
}

export type RecordKind = keyof typeof recordKinds
export const recordKindNames = Object.keys(recordKinds) as RecordKind[]

export const isRecordKind = (entity: string): entity is RecordKind => Object.hasOwn(recordKinds, entity)

/** The description of an entity; undefined if it has no list. */
export const descriptionOf = (entity: string): KindDescription | undefined =>
  isRecordKind(entity) ? recordKinds[entity] : undefined
