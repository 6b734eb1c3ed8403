import { useEffect, useMemo, useState } from 'react'
import { useEntityEventsContext } from '../../data/events.tsx'
import type { AnyRequest, AnyShape } from '../../data/request.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { isSameModuleGroup, ObjectTypeByEntity } from '../../model/objectTypes.ts'
import type { MaskConfig } from '../mask.tsx'
import { linkPartner, mainContactOf, partnerIn } from './linkedRecords.ts'
import type { FormValues } from './values.ts'

/** The fields that a new record can take over from its original. */
export const LINKS = ['businessPartner', 'contact', 'project', 'projectProcess', 'topicMarkList'] as const
export const TEXTS = ['title', 'note'] as const
export type TakenOver = { [name in (typeof LINKS)[number]]?: FormValues | null } & {
  [name in (typeof TEXTS)[number]]?: string | null
}

const contact = {
  id: null,
  eMail: null,
  name: null,
  firstName: null,
  displayName: null,
  layedOff: null,
  role: null,
  salutation: { id: null, isMale: null, isFemale: null, standardletterSalutation: null },
}
const partner = { id: null, name: null, number: null, website: null, mainContact: contact, eMail: null }
const project = { id: null, name: null, number: null }
const partners = { customer: partner, supplier: partner }
const contactWithPartner = { ...contact, businessPartnerType: null, businessPartner: { id: null, data: partners } }

/** The fields that a new record can take over from other records that have them. */
const assignable: Record<string, AnyShape | readonly [AnyShape] | null> = {
  id: null,
  businessPartner: { id: null, businessPartnerType: null, data: partners },
  project,
  contact: contactWithPartner,
  projectProcess: { id: null, process: null, projectId: null },
  topicMarkList: [{ id: null, name: null }],
  title: null,
  note: null,
  childDocuments: [{ id: null }],
}

/** Only taken over between records of the same group, which use these fields in the same way. */
const OF_SAME_GROUP = ['topicMarkList', 'title', 'note']

interface ParsedTemplate {
  entity: EntityType
  id: number
  businessPartnerType?: string
  businessPartnerId: number
}

/** Parses "customer:12", or "contact:5:customer:12" for a contact, which needs its company. */
export function parseMaskTemplate(text: string): ParsedTemplate | null {
  const [, entity, id, type, partnerId] = /^(.+?):(\d+)(?::(customer|supplier))?(?::(\d+))?$/.exec(text) ?? []
  if (!entity || !Object.hasOwn(entityDefinitions, entity)) return null
  const own = { businessPartnerType: entity, businessPartnerId: Number(id) }
  const given = { businessPartnerType: type, businessPartnerId: Number(partnerId) }
  return { entity: entity as EntityType, id: Number(id), ...(partnerId ? given : own) }
}

export interface MaskTemplatePrefill {
  /** The form was opened from another record. */
  enabled: boolean
  entity?: EntityType
  /** The values that the new record takes over; null while they are loading. */
  data: FormValues | null
  pending: boolean
  /** The original record could not be loaded. */
  failed: boolean
  refetch: () => Promise<void>
}

/** Loads the values that a new record takes over from its original. */
export function useMaskTemplate({ entity, template }: MaskConfig, { skip }: { skip: boolean }): MaskTemplatePrefill {
  const text = !skip && template && `${template.entity}:${template.id}`
  const parsed = useMemo(() => (text ? parseMaskTemplate(text) : null), [text])
  const request = useMemo(() => parsed && requestFor(parsed, entity), [parsed, entity])
  const isSettled = useIsSettled()
  const {
    data: rows,
    failed,
    refetch,
    ...source
  } = useDataProvider({ ...(request ?? NOTHING), skip: !request || !isSettled })
  const pending = !!request && (!isSettled || source.pending)
  const record = pending ? undefined : rows[0]
  const data = useMemo(() => (parsed && record ? takeOver(parsed.entity, record) : null), [parsed, record])
  return { enabled: !!parsed, entity: parsed?.entity, data, pending, failed, refetch }
}

/** Whether the changes that were in progress have been saved: the preview of the original may have just been left. */
function useIsSettled() {
  const { isChanging, settled } = useEntityEventsContext()
  const [isSettled, settle] = useState(() => !isChanging())
  useEffect(() => {
    if (!isSettled) void settled().then(() => settle(true))
  }, [isSettled, settled])
  return isSettled
}

const NOTHING: AnyRequest = { untyped: true, entity: 'customer', data: { id: null } }

function requestFor(template: ParsedTemplate, formEntity?: EntityType): AnyRequest | null {
  const { entity, id, businessPartnerType, businessPartnerId } = template
  const ask = (data: AnyShape, ...more: object[]): AnyRequest | null =>
    id ? { untyped: true, entity, data, filter: [{ id: { $eq: id } }, ...(more as [])] } : null

  if (entity === 'customer' || entity === 'supplier') return ask(partner)
  if (entity === 'project') return ask({ ...project, ...partners })
  if (entity === 'contact')
    return businessPartnerId && ObjectTypeByEntity[businessPartnerType ?? '']
      ? ask(
          contactWithPartner,
          { businessPartnerId: { $eq: businessPartnerId } },
          { businessPartnerType: { $eq: ObjectTypeByEntity[businessPartnerType!] } },
        )
      : null

  const fields = Object.entries(assignable).filter(
    ([name]) =>
      name in entityDefinitions[entity].fieldDefinitions &&
      (!OF_SAME_GROUP.includes(name) || isSameModuleGroup(entity, formEntity)),
  )
  if (fields.length) return ask(Object.fromEntries(fields) as AnyShape)
  console.warn('trying to use a template entity that does not comply to an assignable interface', entity)
  return null
}

/** Converts any kind of record into the same structure. */
function takeOver(entity: EntityType, record: FormValues): FormValues {
  if (entity === 'project') {
    const businessPartner = partnerIn(record)
    return { project: record, businessPartner, contact: mainContactOf(businessPartner) }
  }
  if (entity === 'contact')
    return {
      businessPartnerType: record.businessPartnerType,
      businessPartner: record.businessPartner,
      contact: record,
    }
  if (entity !== 'customer' && entity !== 'supplier') return record
  return {
    businessPartnerType: ObjectTypeByEntity[entity],
    businessPartner: linkPartner(record),
    contact: record.mainContact,
  }
}
