import { get } from 'react-hook-form'
import type { AnyRecord } from '../../data/request.ts'
import type { EntityType } from '../../model/index.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { businessPartnerEntity } from '../../pickers/BusinessPartnerPicker.tsx'
import { type IdLink, idLinkEffects, joinEffects } from './fieldEffects.ts'
import type { FormDefinition } from './form.ts'
import type { FormValues } from './values.ts'

const partner = { id: null, name: null, number: null, website: null, mainContactId: null } as const

/**
 * What a form loads to name a business partner and a contact there. Whoever spreads it among his fields also gets the
 * ids and the rules, and shows `BusinessPartnerPickerField` and `ContactPickerField`.
 */
export const partnerWithContact = {
  businessPartner: { id: null, businessPartnerType: null, data: { customer: partner, supplier: partner } },
  businessPartnerId: null,
  businessPartnerType: null,
  contact: { id: null, displayName: null, firstName: null, name: null, eMail: null },
  contactId: null,
} as const

/** The same for a project and a step of it, with `ProjectPickerField` and `ProjectProcessPickerField`. */
export const projectWithStep = {
  project: { id: null, name: null, number: null },
  projectId: null,
  projectProcess: { id: null, process: null },
  projectProcessId: null,
} as const

type Rules<E extends EntityType = EntityType> = Pick<FormDefinition<E>, 'idLinks' | 'effects'>

/** The (dotted) fields in which a record holds a business partner, a contact there, and their ids. */
interface PartnerPlace<E extends EntityType> {
  partner: keyof NonNullable<Rules<E>['idLinks']>
  contact: keyof NonNullable<Rules<E>['idLinks']>
  partnerId: IdLink<E>['to']
  contactId: IdLink<E>['to']
  /** Where it may be a customer or a supplier. */
  partnerType?: NonNullable<IdLink<E>['type']>
}

/** The rules of a partner with a contact, wherever a record holds them: another partner brings his main contact. */
export const partnerRules = <E extends EntityType>({
  partner,
  contact,
  partnerId,
  contactId,
  partnerType,
}: PartnerPlace<E>): Required<Rules<E>> =>
  ({
    idLinks: { [partner]: { to: partnerId, empty: 0, type: partnerType }, [contact]: { to: contactId, empty: 0 } },
    effects: { [partner]: (linked: AnyRecord | null) => ({ [contact]: mainContactOf(linked) }) },
  }) as unknown as Required<Rules<E>>

const rules: { names: readonly string[]; rules: Rules }[] = [
  {
    // Records that only a customer can have do not say which of both he is.
    names: ['businessPartner', 'businessPartnerId', 'contact', 'contactId'],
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
    rules: {
      idLinks: {
        project: { to: 'projectId', empty: 0 },
        projectProcess: { to: 'projectProcessId', empty: 0 },
      },
      effects: {
        project: (project, _previous, { values }) => ({ projectProcess: null, ...partnerOfProject(project, values) }),
      },
    },
  },
]

/**
 * The fields that a change of one field decides, too. When another user has changed them meanwhile, the form keeps all
 * of them: a new contact must not meet the old company, nor a new end the old start.
 */
export const decidedWith: Record<string, readonly string[]> = {
  businessPartner: ['businessPartnerId', 'businessPartnerType', 'contact', 'contactId'],
  project: ['projectId', 'projectProcess', 'projectProcessId'],
  // A project has one of each.
  customer: ['customerContact'],
  supplier: ['supplierContact'],
  startDate: ['endDate', 'isWholeDay'],
  endDate: ['startDate', 'isWholeDay'],
  isWholeDay: ['startDate', 'endDate'],
}

/** Where the ids of a form's records go: its own links, and those that come with the fields it loads. */
export const idLinksOf = ({
  fields,
  idLinks,
}: Pick<FormDefinition, 'idLinks'> & { fields: object }): NonNullable<FormDefinition['idLinks']> =>
  Object.assign({}, ...rulesFor(fields).map((rules) => rules.idLinks), idLinks)

/** Everything that a change of a field causes in a form. */
export const effectsOf = (form: Pick<FormDefinition, 'idLinks' | 'effects'> & { fields: object }) =>
  joinEffects(
    idLinkEffects(idLinksOf(form)),
    ...rulesFor(form.fields).map(({ effects = {} }) => effects),
    form.effects ?? {},
  )

const rulesFor = (fields: object) =>
  rules.filter(({ names }) => names.every((name) => name in fields)).map(({ rules }) => rules)

/** A customer or supplier as records name one that may be either. */
export const linkPartner = (record: AnyRecord) => ({
  id: record.id,
  businessPartnerType: ObjectTypeByEntity[businessPartnerEntity(record)],
  data: record,
})

/** A chosen project says whom a record is for that names nobody yet in `field`. */
export function partnerOfProject(project: AnyRecord | null, values: FormValues, field = 'businessPartner') {
  const partner = project?.customer ?? project?.supplier
  const named: FormValues | null | undefined = get(values, field)
  // Undefined: the form has no such field, or its records have different ones.
  return partner && named !== undefined && !named?.data ? { [field]: linkPartner(partner) } : undefined
}

/** The contact that comes with a chosen partner. Contacts are numbered for each partner: another one's must not stay. */
export const mainContactOf = (partner: AnyRecord | null | undefined): AnyRecord | null =>
  (partner?.data ?? partner)?.mainContact ?? null
