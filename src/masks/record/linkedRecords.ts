import { get } from 'react-hook-form'
import type { AnyRecord, DataFilter } from '../../data/request.ts'
import type { EntityType } from '../../model/index.ts'
import { businessPartnerEntity, ObjectTypeByEntity } from '../../model/objectTypes.ts'
import {
  type FieldChange,
  type FieldRules,
  type IdLink,
  idLinkEffects,
  isSameRecord,
  joinEffects,
} from './fieldEffects.ts'
import type { FormValues } from './values.ts'

const partner = { id: null, name: null, number: null, website: null, mainContactId: null } as const

/**
 * The fields for a business partner and a contact. A form that includes them also gets their ids and rules, and can
 * show `BusinessPartnerPickerField` and `ContactPickerField`.
 */
export const partnerWithContact = {
  businessPartner: { id: null, businessPartnerType: null, data: { customer: partner, supplier: partner } },
  businessPartnerId: null,
  businessPartnerType: null,
  contact: { id: null, displayName: null, firstName: null, name: null, eMail: null },
  contactId: null,
} as const

/** The fields for a project, for `ProjectPickerField`. */
export const projectOnly = {
  project: { id: null, name: null, number: null, customer: { id: null, name: null }, supplier: { id: null } },
  projectId: null,
} as const

/** The fields for a project and its step, for `ProjectPickerField` and `ProjectProcessPickerField`. */
export const projectWithStep = {
  ...projectOnly,
  projectProcess: { id: null, process: null },
  projectProcessId: null,
} as const

/** The (dotted) fields of a record that contain a business partner, a contact and their ids. */
interface PartnerPlace<E extends EntityType> {
  partner: keyof NonNullable<FieldRules<E>['idLinks']>
  contact: keyof NonNullable<FieldRules<E>['idLinks']>
  partnerId: IdLink<E>['to']
  contactId: IdLink<E>['to']
  /** Only for fields that accept customers and suppliers. */
  partnerType?: NonNullable<IdLink<E>['type']>
}

/** The rules for a partner and a contact in any fields of a record: choosing a partner also sets their main contact. */
export const partnerRules = <E extends EntityType>({
  partner,
  contact,
  partnerId,
  contactId,
  partnerType,
}: PartnerPlace<E>): Required<FieldRules<E>> =>
  ({
    idLinks: { [partner]: { to: partnerId, empty: 0, type: partnerType }, [contact]: { to: contactId, empty: 0 } },
    effects: { [partner]: (linked: AnyRecord | null) => ({ [contact]: mainContactOf(linked) }) },
  }) as unknown as Required<FieldRules<E>>

const rules: { names: readonly string[]; inseparable: readonly string[]; rules: FieldRules }[] = [
  {
    // Records that only customers can have do not contain the type of the partner.
    names: ['businessPartner', 'businessPartnerId', 'contact', 'contactId'],
    inseparable: Object.keys(partnerWithContact),
    rules: partnerRules({
      partner: 'businessPartner',
      contact: 'contact',
      partnerId: 'businessPartnerId',
      contactId: 'contactId',
      partnerType: { to: 'businessPartnerType', empty: 'LIEFERANT' },
    }),
  },
  {
    names: Object.keys(projectWithStep),
    inseparable: Object.keys(projectWithStep),
    rules: {
      idLinks: {
        project: { to: 'projectId', empty: 0 },
        projectProcess: { to: 'projectProcessId', empty: 0 },
      },
      effects: {
        project: (...change) => ({ projectProcess: null, ...partnerOfProject(...change) }),
      },
    },
  },
]

/** The id fields of a form's records: its own, and those of the shared fields that it loads. */
export const idLinksOf = ({
  fields,
  idLinks,
}: Pick<FieldRules, 'idLinks'> & { fields: object }): NonNullable<FieldRules['idLinks']> =>
  Object.assign({}, ...rulesFor(fields).map((rules) => rules.idLinks), idLinks)

/** All effects of changed fields in a form. */
export const effectsOf = (form: FieldRules & { fields: object }) =>
  joinEffects(
    idLinkEffects(idLinksOf(form)),
    ...rulesFor(form.fields).map(({ effects = {} }) => effects),
    form.effects ?? {},
  )

/** The groups of fields that a save never separates: a contact is picked for a company, and a step for a project. */
export const inseparableIn = (fields: object) => sharedBy(fields).map(({ inseparable }) => inseparable)

const rulesFor = (fields: object) => sharedBy(fields).map(({ rules }) => rules)
const sharedBy = (fields: object) => rules.filter(({ names }) => names.every((name) => name in fields))

/** Wraps a customer or supplier for fields that accept both. */
export const linkPartner = (record: AnyRecord) => ({
  id: record.id,
  businessPartnerType: ObjectTypeByEntity[businessPartnerEntity(record)],
  data: record,
})

/** The customer or else the supplier of a project. */
export function partnerIn(project: AnyRecord | null | undefined) {
  const partner = project?.customer ?? project?.supplier
  return partner ? linkPartner(partner) : null
}

/** Selects the projects of a customer or supplier. */
export const projectsOf = (partner: AnyRecord | null | undefined): DataFilter | undefined =>
  partner?.data && [{ [`${businessPartnerEntity(partner)}Id`]: { $eq: partner.data.id } }]

/** The customer of a project, if a record with this partner belongs to another one. Suppliers work for any project. */
export function otherCustomerOf(project: AnyRecord | null | undefined, partner: AnyRecord | null | undefined) {
  const customer = project?.customer
  const isOther = customer && partner?.data && businessPartnerEntity(partner) === 'customer'
  return isOther && !isSameRecord(partner, linkPartner(customer)) ? customer : undefined
}

/** Sets the partner of a project if there is none, or if it is that of the previous project. */
export function partnerOfProject(
  project: AnyRecord | null,
  previous: AnyRecord | null | undefined,
  { values, chosen }: Pick<FieldChange, 'values' | 'chosen'>,
  field = 'businessPartner',
) {
  const partner: FormValues | null | undefined = get(values, field)
  // Undefined if the form does not have the field, or if several records with different values are edited.
  if (partner === undefined || (partner?.data && (chosen.has(field) || !isSameRecord(partner, partnerIn(previous)))))
    return undefined
  return { [field]: partnerIn(project) ?? (partner?.data && project?.customer === null ? null : partner) }
}

/**
 * The main contact of a partner. Another partner also needs another contact, because contact ids are only unique within
 * customers or suppliers.
 */
export const mainContactOf = (partner: AnyRecord | null | undefined): AnyRecord | null =>
  (partner?.data ?? partner)?.mainContact ?? null
