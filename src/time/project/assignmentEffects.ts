import type { AnyRecord } from '../../data/request.ts'
import type { FieldChange, FieldRules } from '../../masks/record/fieldEffects.ts'
import { isFilledIn } from '../../masks/record/linkedRecords.ts'
import type { ProjectTimeValues } from './projectTimeFields.ts'
import type { Assignment } from './settings/fieldSettings.ts'

type Change = FieldChange<ProjectTimeValues>

/** Hours cannot be booked for suppliers, and a supplier can have the same id as a customer. */
const asCustomer = (partner: AnyRecord | null | undefined): AnyRecord | undefined =>
  partner?.businessPartnerType === 'KUNDE' ? (partner.data ?? undefined) : undefined

const isOthers = (owner: AnyRecord | null | undefined, customer: AnyRecord | null | undefined) =>
  !!owner && !!customer && owner.id !== customer.id

const buyerOf = (contract: AnyRecord | null | undefined) =>
  asCustomer(contract?.businessPartnerContactCombined?.businessPartner)

/** The project, order and ticket of another customer do not stay when the user chooses a customer or their record. */
const withoutOthers = (
  customer: AnyRecord | null | undefined,
  { values: { project, contract, ticket }, byUser }: Change,
): { project?: null; contract?: null; ticket?: null } =>
  byUser
    ? {
        ...(isOthers(project?.customer, customer) && { project: null }),
        ...(isOthers(buyerOf(contract), customer) && { contract: null }),
        ...(isOthers(asCustomer(ticket?.businessPartner), customer) && { ticket: null }),
      }
    : {}

const without = (removed: object, change: Change): Change => ({
  ...change,
  values: { ...change.values, ...removed },
  given: { ...change.given, ...removed },
})

/**
 * What the choice of a project, order or ticket fills in. A record that the user has chosen stays if the form shows it.
 * One that an earlier choice has filled in is replaced. A hidden one always follows, because nobody could correct it.
 */
export function assignmentEffects(shown: Record<Assignment, boolean>): FieldRules<'timeTracking'>['effects'] {
  const kept = (name: 'customer' | 'project' | 'contract', change: Change) => {
    const { values, given, byUser } = change
    if (!byUser) return values[name]
    return shown[name] && !(name === 'customer' && isFilledIn(name, change)) ? given[name] : undefined
  }
  /** Undefined leaves the customer as it is. */
  const withCustomer = (customer: AnyRecord | null | undefined, change: Change): { customer?: AnyRecord | null } =>
    customer === undefined || kept('customer', change) || (!customer && !change.byUser) ? {} : { customer }

  const customerOf = (record: AnyRecord | null, partner: AnyRecord | null | undefined, { values }: Change) => {
    const customer = asCustomer(partner)
    if (customer) return customer
    if (shown.customer) return undefined
    const project = record?.project ?? (shown.project ? values.project : null)
    return project ? project.customer : null
  }

  /** Whether a hidden record is left over from the order or ticket before this one. */
  const isLeftOver = (name: 'project' | 'contract', record: AnyRecord | null, { values, byUser }: Change) =>
    byUser &&
    !shown[name] &&
    (!record || record[name] === null) &&
    !(['contract', 'ticket'] as const).some((other) => shown[other] && values[other] && values[other] !== record)

  /** The record's project and process. The chosen process stays if the record has the same project and no process. */
  const withProject = (record: AnyRecord | null, change: Change) => {
    if (!record?.project) return isLeftOver('project', record, change) ? { project: null } : {}
    return {
      ...(record.project.id !== change.values.project?.id && { project: record.project }),
      ...(record.projectProcess && { projectProcess: record.projectProcess }),
    }
  }
  const withOrder = (ticket: AnyRecord | null, change: Change) => {
    if (!ticket?.contract) return isLeftOver('contract', ticket, change) ? { contract: null } : {}
    return { contract: ticket.contract, position: ticket.position ?? null }
  }

  return {
    customer: (customer, _previous, change) => withoutOthers(customer, change),
    project: (project, previous, change) => {
      const order = change.values.contract
      // An order that has just set its own project stays, also if it has none.
      const isOther = project
        ? previous && previous.id !== project.id && order?.project?.id !== project.id
        : change.byUser
      const buyer = buyerOf(order)
      // The user has chosen the order for an internal project, so its customer stays.
      const isOrdered = shown.contract && !isOther && project?.customer === null && buyer
      const follows = withCustomer(
        isOrdered ? buyer : project ? project.customer : shown.customer ? undefined : null,
        change,
      )
      const isOfOther = (owner: AnyRecord | undefined) => change.byUser && isOthers(owner, follows.customer)
      return {
        ...((isOther || isOfOther(buyer)) && { contract: null }),
        ...(isOfOther(asCustomer(change.values.ticket?.businessPartner)) && { ticket: null }),
        ...follows,
      }
    },
    contract: (contract, previous, choice) => {
      const removed = withoutOthers(buyerOf(contract), choice)
      const change = without(removed, choice)
      return {
        ...removed,
        ...(previous && previous.id !== contract?.id && { position: null }),
        ...withCustomer(
          customerOf(contract, contract?.businessPartnerContactCombined?.businessPartner, change),
          change,
        ),
        // An order that the user chooses sets its project. An order that came with a ticket does not replace the ticket's
        // project.
        ...((change.byUser || !change.values.project) && withProject(contract, change)),
      }
    },
    ticket: (ticket, _previous, choice) => {
      const removed = withoutOthers(asCustomer(ticket?.businessPartner), choice)
      const change = without(removed, choice)
      return {
        ...removed,
        ticketNumber: ticket?.number ?? 0,
        ...withCustomer(customerOf(ticket, ticket?.businessPartner, change), change),
        ...(!kept('project', change) && withProject(ticket, change)),
        ...(!kept('contract', change) && withOrder(ticket, change)),
      }
    },
  }
}
