import type { DataFilter } from '../../data/request.ts'
import type { EnumerationName } from '../../pickers/enumerations.tsx'

/** The kinds of column filters. Columns, stored filters and addresses contain these values, so never change them. */
export const FilterType = {
  ClosedStatus: 'closedStatus',
  Date: 'date',
  Number: 'number',
  Search: 'search',
  Picker: 'picker',
  EmailKind: 'emailKind',
  Boolean: 'boolean',
  BooleanNumber: 'booleanNumber',
  TicketStatus: 'ticketStatus',
  TicketPriority: 'ticketPriority',
  TaskStatus: 'taskStatus',
  EInvoiceFormat: 'eInvoiceFormat',
  VacationKind: 'vacationKind',
  ObjectType: 'ObjectType',
  ChronoContactPicker: 'ChronoContactPicker',
  SalesOpportunitiesGroupPicker: 'SalesOpportunitiesGroupPicker',
  SalesOpportunitiesStatusPicker: 'SalesOpportunitiesStatusPicker',
  Check: 'Check',
  TravelReceiptStatus: 'TravelReceiptStatus',
  RequiredTime: 'requiredTime',
  PaymentStatus: 'paymentStatus',
  AccountingStatus: 'accountingStatus',
  PermitStatus: 'permitStatus',
  InvoiceKind: 'invoiceKind',
  DueDateClassified: 'dueDateClassified',
  /** The conditions of a widget whose title leads to the list. */
  Conditions: 'conditions',
  /** A condition on a column that the list does not have or cannot filter. */
  Unknown: 'unknown',
} as const
export type FilterType = (typeof FilterType)[keyof typeof FilterType]

/** The enumerations behind the kinds of filters that offer enumeration values. */
export const enumerationOf: Partial<Record<FilterType, EnumerationName>> = {
  taskStatus: 'taskStatus',
  ticketStatus: 'ticketStatus',
  ticketPriority: 'priority',
  eInvoiceFormat: 'eInvoiceFormat',
  SalesOpportunitiesStatusPicker: 'salesOpportunityStatus',
  paymentStatus: 'paymentStatus',
  accountingStatus: 'accountingStatus',
  permitStatus: 'permitStatus',
  invoiceKind: 'invoiceKind',
  dueDateClassified: 'dueDateClassified',
}

/** The filter of one column in the table state. The kind defines the shape of `value`. */
export interface TableFilterValue {
  // biome-ignore lint/suspicious/noExplicitAny: each kind has a value of its own, see filterKinds
  value: any
  filterType: FilterType
  /** Set by a link that fixes the filter: the user can neither change nor remove it. */
  readOnly?: boolean
}

/** A record or enumeration value chosen in a filter. */
export interface FilterChoice {
  /** Null selects the records without a value. */
  id: string | number | boolean | null
  name?: string
  displayName?: string
  __typename?: string
  businessPartnerType?: string
}

/** Conditions that no column can express, and the name of the widget that they come from. */
export interface NamedConditions {
  name: string
  conditions: DataFilter
}

export interface NumberRange {
  from?: number | null
  to?: number | null
}

/** The properties of a column that its filter needs. */
export interface FilterColumn {
  id: string
  title: string
  filterType?: FilterType
  filterValue?: TableFilterValue
  filterParams?: FilterParams
  cellType?: string
  cellParams?: Record<string, unknown>
}

export interface FilterParams {
  /** The entity whose picker offers the values; 'lookUp' requires `lookupType`. */
  entity?: string
  multiple?: boolean
  lookupType?: string
  closedTextKey?: string
  /** Limits the records that the picker offers. */
  choices?: DataFilter
}

/**
 * A filter that cannot be sent is refused with the id of its column, and nothing is requested: without the condition
 * the list would show too much.
 */
export type SentFilter = { filter: DataFilter; refused?: undefined } | { filter?: undefined; refused: string }
