import type { AnyRecord } from '../../data/request.ts'
import type { FieldEffect, FieldRules } from '../../masks/record/fieldEffects.ts'
import type { Assignment } from './settings/fieldSettings.ts'

const names = ['ticket', 'contract', 'project', 'customer'] as const
type Name = (typeof names)[number]
type Found = AnyRecord | null | undefined
type Records = Partial<Record<Name, Found>>

/** Hours cannot be booked for suppliers, and a supplier can have the same id as a customer. */
const asCustomer = (partner: Found): Found => (partner?.businessPartnerType === 'KUNDE' ? partner.data : null)

/** The records that each record names. */
const namedBy: Record<Name, (record: AnyRecord) => Records> = {
  ticket: ({ businessPartner, contract, project }) => ({ customer: asCustomer(businessPartner), project, contract }),
  contract: ({ businessPartnerContactCombined, project }) => ({
    customer: asCustomer(businessPartnerContactCombined?.businessPartner),
    project,
  }),
  project: ({ customer }) => ({ customer }),
  customer: (customer) => ({ customer }),
}

const isSame = (one: Found, other: Found) => one?.id === other?.id
const differ = (one: Found, other: Found) => !!one && !!other && one.id !== other.id

/** Whether another record of an entry names this one. */
export const isNamed = (name: Name, values: Records) =>
  names.some((from) => from !== name && values[from] && isSame(namedBy[from](values[from])[name], values[name]))

/**
 * What the choice of a ticket, order, project or customer sets. It brings the records that it names. Of the entry's other
 * records, those of another customer are cleared, and those that an earlier choice had brought. Hidden records only stay if
 * another one names them, because nobody could correct them. A hidden ticket stays, because the work was done for it.
 */
export function assignmentEffects(shown: Record<Assignment, boolean>): FieldRules<'timeTracking'>['effects'] {
  const choose =
    (name: Name): FieldEffect<'timeTracking'> =>
    (record: Found, _previous: Found, { values, before, chosen }) => {
      if (!chosen.has(name)) return undefined
      const now: Records = { [name]: record }
      /** Adds the records that a record names, unless others have taken their place. */
      const addNamed = (from: Name, record: Found) => {
        const named = record ? namedBy[from](record) : {}
        const news = names.filter((target) => named[target] && !(target in now))
        for (const target of news) now[target] = isSame(values[target], named[target]) ? values[target] : named[target]
        for (const target of news) addNamed(target, now[target])
      }
      const owner = record && namedBy[name](record).customer
      const isOfOther = (other: Name) => {
        const { customer, project } = values[other] ? namedBy[other](values[other]) : {}
        return differ(customer, owner) || (other === 'contract' && differ(project, record?.project))
      }
      const { contract } = values
      // A project brings no order, and does not keep that of another project.
      if (name === 'project' && (!contract || !record || differ(contract.project, record))) now.contract = null
      // A ticket does not replace the order that the user has chosen.
      const keepsOrder =
        name === 'ticket' && !!contract && shown.contract && chosen.has('contract') && !isOfOther('contract')
      if (keepsOrder) now.contract = contract
      addNamed(name, record)
      if (keepsOrder) addNamed('contract', contract)
      const kept = names.filter((other) => {
        if (other in now || !values[other] || !(shown[other] || other === 'ticket') || isOfOther(other)) return false
        // After clearing a record, the user can also clear the others that they see.
        return !record || name === 'customer' || chosen.has(other) || !isNamed(other, before)
      })
      for (const other of kept) now[other] = values[other]
      for (const other of kept) addNamed(other, now[other])
      // The project of a stored entry can lack its customer.
      if (!now.customer && now.project && now.project.customer === undefined) now.customer = values.customer
      return {
        ...Object.fromEntries(names.flatMap((other) => (other === name ? [] : [[other, now[other] ?? null]]))),
        ...(record?.project && record.projectProcess && { projectProcess: record.projectProcess }),
        ...(name === 'ticket' && record?.contract && !keepsOrder && { position: record.position ?? null }),
      }
    }
  return {
    customer: choose('customer'),
    project: choose('project'),
    contract: (...change) => ({ position: null, ...choose('contract')(...change) }),
    ticket: (ticket, previous, change) => ({
      ticketNumber: ticket?.number ?? 0,
      ...choose('ticket')(ticket, previous, change),
    }),
  }
}
