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
 * What the choice of a project, order or ticket fills in. Its own customer, project and order replace the others: a user who
 * corrects a wrong choice finds all records. If it has none, the customer that the user has chosen stays, but nothing that
 * came with the previous choice. A hidden record always follows, because nobody could correct it.
 */
export function assignmentEffects(shown: Record<Assignment, boolean>): FieldRules<'timeTracking'>['effects'] {
  /** Undefined leaves the customer as it is. */
  const withCustomer = (customer: AnyRecord | null | undefined, change: Change): { customer?: AnyRecord | null } => {
    const { values, given, byUser } = change
    const isKept = byUser
      ? !customer && shown.customer && given.customer && !isFilledIn('customer', change)
      : !customer || values.customer
    return customer === undefined || isKept || customer?.id === values.customer?.id ? {} : { customer }
  }

  const customerOf = (record: AnyRecord | null, partner: AnyRecord | null | undefined, { values }: Change) => {
    const customer = asCustomer(partner)
    if (customer) return customer
    const project = record?.project ?? (shown.project ? values.project : null)
    return project ? project.customer : null
  }

  /** Whether a project or order has come with the order or ticket before this one. */
  const isLeftOver = (name: 'project' | 'contract', record: AnyRecord | null, previous: AnyRecord, change: Change) => {
    const { values, byUser } = change
    if (!byUser || (record && record[name] !== null)) return false
    // The user can clear a shown one themselves, so it only goes if another order or ticket follows.
    if (shown[name] && !(record && values[name] && previous?.[name]?.id === values[name].id)) return false
    return !(['contract', 'ticket'] as const).some(
      (other) => other !== name && shown[other] && values[other] && values[other] !== record,
    )
  }

  /** The record's project and process. The chosen process stays if the record has the same project and no process. */
  const withProject = (record: AnyRecord | null, previous: AnyRecord, change: Change) => {
    if (!record?.project) return isLeftOver('project', record, previous, change) ? { project: null } : {}
    return {
      ...(record.project.id !== change.values.project?.id && { project: record.project }),
      ...(record.projectProcess && { projectProcess: record.projectProcess }),
    }
  }
  const withOrder = (ticket: AnyRecord | null, previous: AnyRecord, change: Change) => {
    const { values, byUser, typed } = change
    // The user has chosen the order themselves.
    if (values.contract && (!byUser || (shown.contract && typed?.has('contract')))) return {}
    if (!ticket?.contract) return isLeftOver('contract', ticket, previous, change) ? { contract: null } : {}
    return { contract: ticket.contract, position: ticket.position ?? null }
  }

  return {
    customer: (customer, _previous, change) => withoutOthers(customer, change),
    project: (project, previous, change) => {
      const { contract: order, ticket } = change.values
      // An order that has just set its own project stays, also if it has none.
      const isOther = project
        ? previous && previous.id !== project.id && order?.project?.id !== project.id
        : change.byUser
      const [buyer, asker] = [buyerOf(order), asCustomer(ticket?.businessPartner)]
      // The order or ticket that is booked on an internal project keeps its customer.
      const owner = (shown.contract && !isOther && buyer) || (shown.ticket && asker)
      const follows = withCustomer(
        project?.customer === null && owner ? owner : project ? project.customer : shown.customer ? undefined : null,
        change,
      )
      const isOfOther = (owner: AnyRecord | undefined) => change.byUser && isOthers(owner, follows.customer)
      return {
        ...((isOther || isOfOther(buyer)) && { contract: null }),
        ...(isOfOther(asker) && { ticket: null }),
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
        ...((change.byUser || !change.values.project) && withProject(contract, previous, change)),
      }
    },
    ticket: (ticket, previous, choice) => {
      const removed = withoutOthers(asCustomer(ticket?.businessPartner), choice)
      const order = withOrder(ticket, previous, without(removed, choice))
      const change = without({ ...removed, ...order }, choice)
      return {
        ...removed,
        ticketNumber: ticket?.number ?? 0,
        ...withCustomer(customerOf(ticket, ticket?.businessPartner, change), change),
        ...((change.byUser || !change.values.project) && withProject(ticket, previous, change)),
        ...order,
      }
    },
  }
}
