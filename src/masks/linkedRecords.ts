import type { AnyRecord } from '../data/request.ts'
import { ObjectTypeByEntity } from '../model/objectTypes.ts'
import { businessPartnerEntity } from '../pickers/BusinessPartnerPicker.tsx'
import { idLinkEffects, joinEffects } from './fieldEffects.ts'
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

type Rules = Pick<FormDefinition, 'idLinks' | 'effects'>

const rules: { fields: object; rules: Rules }[] = [
  {
    fields: partnerWithContact,
    rules: {
      idLinks: {
        businessPartner: { to: 'businessPartnerId', empty: 0, type: { to: 'businessPartnerType', empty: 'LIEFERANT' } },
        contact: { to: 'contactId', empty: 0 },
      },
      effects: {
        businessPartner: (linked) => ({ contact: mainContactOf(linked) }),
      },
    },
  },
  {
    fields: projectWithStep,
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
  rules.filter((linked) => Object.keys(linked.fields).every((name) => name in fields)).map(({ rules }) => rules)

/** A customer or supplier as records name one that may be either. */
export const linkPartner = (record: AnyRecord) => ({
  id: record.id,
  businessPartnerType: ObjectTypeByEntity[businessPartnerEntity(record)],
  data: record,
})

/** A chosen project says whom a record is for that names nobody yet. */
export function partnerOfProject(project: AnyRecord | null, { businessPartner }: FormValues) {
  const partner = project?.customer ?? project?.supplier
  // Undefined: the form has no such field, or its records have different ones.
  const isMissing = businessPartner !== undefined && !businessPartner?.data
  return isMissing && partner ? { businessPartner: linkPartner(partner) } : undefined
}

/** The contact that comes with a chosen partner. Contacts are numbered for each partner: another one's must not stay. */
export const mainContactOf = (linked: { data?: AnyRecord | null } | null | undefined): AnyRecord | null =>
  linked?.data?.mainContact ?? null
