import type { EnumerationName } from '../../pickers/enumerations.tsx'

/** The kinds of column filters. Columns, stored filters and addresses carry the value in exactly this spelling. */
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
} as const
export type FilterType = (typeof FilterType)[keyof typeof FilterType]

/** The kinds by which people choose values of an enumeration. */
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

/** The filter of one column, as the table state holds it. The shape of `value` belongs to the kind. */
export interface TableFilterValue {
  // biome-ignore lint/suspicious/noExplicitAny: each kind has a value of its own, see filterKinds
  value: any
  filterType: FilterType
  /** Came with a link that fixes it: the person can neither change nor remove it. */
  readOnly?: boolean
}

/** A record or enumeration value chosen in a filter. */
export interface FilterChoice {
  /** Null stands for the records that have none. */
  id: string | number | boolean | null
  name?: string
  displayName?: string
  __typename?: string
  businessPartnerType?: string
}

export interface NumberRange {
  from?: number | null
  to?: number | null
}

/** What a filter needs to know of the column it belongs to. */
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
  /** Whose picker offers the values; 'lookUp' together with `lookupType`. */
  entity?: string
  multiple?: boolean
  lookupType?: string
  closedTextKey?: string
}
