import { useMemo } from 'react'
import { type SessionUser, useUser } from '../core/user.tsx'
import { reportProblem } from '../lib/invariant.ts'
import { capitalize } from '../lib/text.ts'
import type { RecordKind } from '../model/kinds.ts'
import type { AnyRecord, AnyShape } from './request.ts'
import { hasUserRight, UserRight } from './rights.ts'

type Right = keyof typeof UserRight
type RightsHolder = Pick<SessionUser, 'benutzerRechte' | 'benutzerCode'>
/** The fields that can contain the id of a record's owner, and the record that they link to. */
const owners = { userId: 'user', creatorUserId: 'creator' } as const
type OwnerField = keyof typeof owners

interface PermissionRule {
  (user: RightsHolder, record?: object | null): boolean
  /** The fields that the rule reads. */
  reads?: AnyShape
}

const holds = (user: RightsHolder, right: Right) => hasUserRight(UserRight[right], user.benutzerRechte)

/** The user has at least one of the rights. */
const anyRightRule =
  (...rights: Right[]): PermissionRule =>
  (user) =>
    rights.some((right) => holds(user, right))

/** The user has the right for all records, or the right for their own and owns this one. */
const ownershipRule = (all: Right, own: Right, reads: OwnerField = 'userId'): PermissionRule =>
  Object.assign(
    (user: RightsHolder, record?: object | null) =>
      holds(user, all) || (holds(user, own) && ownerOf(record, reads) === user.benutzerCode),
    { reads: { [reads]: null } },
  )

/** Reads the linked record only if the field is not loaded. */
function ownerOf(record: Record<string, any> | null | undefined, field: OwnerField) {
  const id = record?.[field]
  return id === undefined ? record?.[owners[field]]?.id : id
}

/** Only the owner can change a private appointment, and only if they attend it. */
const unlessPrivate = (rule: PermissionRule): PermissionRule =>
  Object.assign(
    (user: RightsHolder, record?: Record<string, any> | null) =>
      rule(user, record) &&
      (!record?.privat ||
        (ownerOf(record, 'userId') === user.benutzerCode &&
          !!record.appointmentAttendeeList?.some((attendee: AnyRecord) => attendee.user?.id === user.benutzerCode))),
    { reads: { ...rule.reads, privat: null, appointmentAttendeeList: [{ id: null, user: { id: null } }] } as const },
  )

const always: PermissionRule = () => true
const never: PermissionRule = () => false

interface EntityRules {
  add: PermissionRule
  edit: PermissionRule
  delete: PermissionRule
  /** Only trade documents can be converted. */
  convert?: PermissionRule
}

const activity: EntityRules = {
  add: anyRightRule('TelefonateAufgabenNotizenAnlegenAendern', 'TelefonateAufgabenNotizenAendernLoeschenEigene'),
  edit: ownershipRule('TelefonateAufgabenNotizenAnlegenAendern', 'TelefonateAufgabenNotizenAendernLoeschenEigene'),
  delete: ownershipRule('TelefonateAufgabenNotizenLoeschen', 'TelefonateAufgabenNotizenAendernLoeschenEigene'),
}
const correspondence: EntityRules = {
  add: anyRightRule('KorrespondenzAnlegenAendern', 'KorrespondenzLoeschenEigene'),
  edit: ownershipRule('KorrespondenzAnlegenAendern', 'KorrespondenzLoeschenEigene'),
  delete: ownershipRule('KorrespondenzLoeschen', 'KorrespondenzLoeschenEigene'),
}
/** One right for all operations, or one for adding and editing and another for deleting. */
const managed = (change: Right, remove = change, convert?: Right): EntityRules => ({
  add: anyRightRule(change),
  edit: anyRightRule(change),
  delete: anyRightRule(remove),
  ...(convert && { convert: anyRightRule(convert) }),
})

/** The rules of each entity. Contacts depend on the kind of their company. */
const rules = {
  calculation: managed('KalkulationenBearbeiten', 'KalkulationenLoeschen', 'KalkulationenVerdoppeln'),
  offer: managed('AngebotErstellenAendern', 'AngebotLoeschen', 'AngeboteVerdoppeln'),
  contract: managed('AuftragsbestaetigungErstellenAendern', 'AuftraegeLoeschen', 'AuftraegeVerdoppeln'),
  invoice: managed('RechnungErstellenAendern', 'RechnungenLoeschen', 'RechnungenVerdoppeln'),
  deliveryNote: managed('LieferscheinErstellenAendern', 'LieferscheineLoeschen', 'LieferscheineVerdoppeln'),
  demand: managed('BedarfErstellenAendern', 'BedarfsmeldungenLoeschen', 'BedarfsanforderungenVerdoppeln'),
  order: managed('BestellungErstellenAendern', 'BestellungenLoeschen', 'BestellungenVerdoppeln'),
  inboundDeliveryNote: managed(
    'EingangslieferscheinAnlegenAendern',
    'EingangslieferscheinLoeschen',
    'EingangslieferscheineVerdoppeln',
  ),
  inboundInvoice: {
    add: (user) => !holds(user, 'EingangsrechnungNurAnschauen'),
    edit: (user) => !holds(user, 'EingangsrechnungNurAnschauen'),
    delete: anyRightRule('EingangsrechnungenLoeschen'),
  },
  // The server writes these records with each invoice.
  ra: { add: never, edit: never, delete: never },
  // The server creates these records when a mail arrives.
  mailboxContent: { add: never, edit: never, delete: never },
  customer: managed('KundenNeuAendern', 'KundenLoeschen'),
  supplier: managed('LieferantenNeuAendern', 'LieferantenLoeschen'),
  project: {
    add: anyRightRule('ProjekteNeu', 'ProjekteAendernLoeschenEigene'),
    edit: ownershipRule('ProjektAendern', 'ProjekteAendernLoeschenEigene', 'creatorUserId'),
    delete: anyRightRule('ProjekteLoeschen'),
  },
  task: activity,
  callMemo: activity,
  note: activity,
  addressConnection: { add: always, edit: always, delete: always },
  checkList: { add: always, edit: always, delete: always },
  ticket: managed('TicketAnlegenAendern', 'TicketLoeschen'),
  visitationReport: {
    add: anyRightRule('BesuchsberichteAnlegenAendern', 'BesuchsberichteAendernLoeschenEigene'),
    edit: ownershipRule('BesuchsberichteAnlegenAendern', 'BesuchsberichteAendernLoeschenEigene'),
    delete: ownershipRule('BesuchsberichteLoeschen', 'BesuchsberichteAendernLoeschenEigene'),
  },
  letter: {
    add: anyRightRule('KorrespondenzAnlegenAendern'),
    edit: anyRightRule('KorrespondenzAnlegenAendern'),
    delete: correspondence.delete,
  },
  eMail: correspondence,
  document: correspondence,
  salesOpportunities: {
    add: anyRightRule('VerkaufschancenNutzen', 'VerkaufschancenNurEigeneAendernLoeschen'),
    edit: ownershipRule('VerkaufschancenNutzen', 'VerkaufschancenNurEigeneAendernLoeschen', 'creatorUserId'),
    delete: ownershipRule('VerkaufschancenNutzen', 'VerkaufschancenNurEigeneAendernLoeschen', 'creatorUserId'),
  },
  appointment: {
    add: anyRightRule('TermineAnlegenAendern', 'TermineAendernLoeschenEigene'),
    edit: unlessPrivate(ownershipRule('TermineAnlegenAendern', 'TermineAendernLoeschenEigene')),
    delete: ownershipRule('TermineLoeschen', 'TermineAendernLoeschenEigene'),
  },
  article: managed('ArtikelNeuAendern', 'ArtikelLoeschen'),
  eMailSignature: managed('EMailSignaturenBearbeiten'),
  eMailTemplate: managed('EMailSignaturenBearbeiten'),
  productionContract: managed('ProduktionsauftraegeErstellenAendern', 'ProduktionsauftraegeLoeschen'),
  textBuildingBlock: managed('TextbausteineVerwalten'),
  travelExpenses: managed('Reisekostenabrechnung'),
  travelReceipts: managed('Reisekostenabrechnung'),
  wordDocumentTemplate: managed('VorlagenAnlegenLoeschen'),
  wordLetterTemplate: managed('VorlagenAnlegenLoeschen'),
  contact_customer: managed('KundenAnsprechpartnerNeuAendern', 'KundenAnsprechpartnerLoeschen'),
  contact_supplier: managed('LieferantenAnsprechpartnerNeuAendern', 'LieferantenAnsprechpartnerLoeschen'),
} satisfies Record<RecordKind | 'addressConnection' | `contact_${'customer' | 'supplier'}`, EntityRules>

/** The fields that the rules of an entity read. Lists, previews and forms load them. */
export function fieldsOfRights(entity: string): AnyShape {
  const known: Partial<Record<string, EntityRules>> = rules
  const { edit, delete: remove } = known[entity] ?? {}
  return { ...edit?.reads, ...remove?.reads }
}

type Entry = keyof typeof rules
type Operation = 'Add' | 'Edit' | 'Delete' | 'Convert'
type RuleName<E extends Entry> = E extends 'salesOpportunities'
  ? 'SalesOpportunity'
  : E extends `contact_${infer Partner}`
    ? `${Capitalize<Partner>}Contact`
    : Capitalize<E>

const ruleName = (entry: string) => {
  if (entry === 'salesOpportunities') return 'SalesOpportunity'
  const [entity = '', partner] = entry.split('_')
  return capitalize(partner ?? '') + capitalize(entity)
}

/** "canAddCustomer" and similar names, for every entity with rules. */
const rulesByName = Object.fromEntries(
  Object.entries<EntityRules>(rules).flatMap(([entry, rule]) => [
    [`canAdd${ruleName(entry)}`, rule.add],
    [`canEdit${ruleName(entry)}`, rule.edit],
    [`canDelete${ruleName(entry)}`, rule.delete],
    [`canConvert${ruleName(entry)}`, rule.convert ?? never],
  ]),
) as { [E in Entry as `can${Operation}${RuleName<E>}`]: PermissionRule }

const byBusinessPartner =
  (operation: 'edit' | 'delete'): PermissionRule =>
  (user, contact) => {
    const type = (contact as { businessPartnerType?: string } | undefined)?.businessPartnerType
    if (type === 'KUNDE') return rules.contact_customer[operation](user, contact)
    return type === 'LIEFERANT' && rules.contact_supplier[operation](user, contact)
  }

const markReceipts = [
  anyRightRule('RechnungseingangErstellenAendern'),
  ownershipRule('FreigabeEingangsrechnungen', 'FreigabeEingangsrechnungenNurEigene'),
]

/** All rules by name. The edit and delete rules take the record. */
export const permissionRules = {
  ...rulesByName,
  canAddCallMemoTaskNote: activity.add,
  canEditCallMemoTaskNote: activity.edit,
  canDeleteCallMemoTaskNote: activity.delete,
  canEditContact: byBusinessPartner('edit'),
  canDeleteContact: byBusinessPartner('delete'),
  canSeePurchasePrices: anyRightRule('EKPreiseAnzeigen'),
  canChangeErpStatus: anyRightRule('ERPstatusAendern'),
  canUseCostTracking: anyRightRule('KostenerfassungNutzen'),
  canEditTimeTracking: ownershipRule('ZeiterfassungFuerAndereBenutzer', 'KostenerfassungNutzen', 'creatorUserId'),
  canRecordPayments: anyRightRule('ZahlungenErfassen'),
  canMarkReceipts: (user: RightsHolder, invoice: object) => markReceipts.some((rule) => rule(user, invoice)),
}

interface EntityPermissions {
  canAdd: () => boolean
  canEdit: (record?: object | null) => boolean
  canDelete: (record?: object | null) => boolean
  canConvert: () => boolean
}

const bind = (user: RightsHolder, { add, edit, delete: remove, convert = never }: EntityRules): EntityPermissions => ({
  canAdd: () => add(user),
  canEdit: (record) => edit(user, record),
  canDelete: (record) => remove(user, record),
  canConvert: () => convert(user),
})

/** The maximum number of records that the user can change or delete in one step. */
export const useMostAtOnce = () => (useUser()?.isMaster ? 100 : 10)

export function usePermissions() {
  const { benutzerRechte = '', benutzerCode = -1 } = useUser() ?? {}
  return useMemo(() => {
    const user = { benutzerRechte, benutzerCode }
    const permissions = Object.fromEntries(
      Object.entries<EntityRules>(rules).map(([entry, rule]) => [entry, bind(user, rule)]),
    ) as Record<Entry, EntityPermissions>
    const known: Partial<Record<string, EntityPermissions>> = permissions
    return {
      permissions,
      /** For screens that support any entity. Contacts need the variant "customer" or "supplier". */
      untypedPermissions: (entity: string, variant?: string | null) => {
        const found = known[entity] ?? known[`${entity}_${variant}`]
        if (!found) reportProblem(`checking permissions for a undefined entity: "${entity}"`)
        return found ?? bind(user, { add: never, edit: never, delete: never })
      },
    }
  }, [benutzerRechte, benutzerCode])
}
