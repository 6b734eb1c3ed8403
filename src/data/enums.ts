// Values in the server's exact spelling. Their labels are texts: t(`TASK_STATUS.${status}`).

export type SortOrderStyle = 'ASCENDING' | 'DESCENDING'

export type ChangeType = 'ITEM_UPDATED' | 'ITEM_INSERTED' | 'ITEM_DELETED'

/** The kinds of master data that other records belong to. */
export type SdObjType = 'LIEFERANT' | 'KUNDE' | 'PROJEKT'

/** The types of custom fields. */
export type IndividualFieldType =
  | 'NUMERIC'
  | 'CHECK'
  | 'RADIO'
  | 'TEXT'
  | 'DATE_TYPE'
  | 'CAPTION'
  | 'COMBO'
  | 'LIST'
  | 'LEERSPALTE'
  | 'ZEILENUMBRUCH'
  | 'COUNTER'
  | 'USER_EXIT_BUTTON'
  | 'LINK'

/** The calendar also plans resources like users. */
export type UserKind = 'BENUTZER' | 'MITARBEITER' | 'RESSOURCE'

/** In the order in which menus show them. */
export const taskStatuses = ['OFFEN', 'IN_BEARBEITUNG', 'WARTET', 'ZURUECK_GESTELLT', 'ERLEDIGT'] as const

export const ticketStatuses = ['OFFEN', 'IN_BEARBEITUNG', 'ERLEDIGT', 'ZURUECKGESTELLT'] as const

/** Only the first one is an open status. */
export const salesOpportunityStatuses = [
  'ACTIVE',
  'CONVERTED_TO_ORDER',
  'CONVERTED_TO_INVOICE',
  'CONVERTED_TO_DELIVERY_NOTE',
  'CONVERTED_TO_OFFER',
  'LOST',
  'HIDE',
] as const
export type SalesOpportunityStatus = (typeof salesOpportunityStatuses)[number]

export const invoiceKinds = [
  'EINGANGSRECHNUNG',
  'KASSENBELEG',
  'ANZAHLUNGSBELEG',
  'PROFORMA_KOSTENBELEG',
  'REISEKOSTENABRECHNUNG',
] as const

export const accountingStatuses = ['ACCOUNTED', 'PARTIAL_ACCOUNTED', 'NOT_ACCOUNTED'] as const

export const paymentStatuses = [
  'ZERO_INVOICE',
  'OPEN_CREDIT',
  'PAYED_CREDIT',
  'PARTIAL_PAYED_CREDIT',
  'PAYED',
  'PARTIAL_PAYED',
  'OPEN',
  'DUE',
] as const

export const permitStatuses = ['REJECTED', 'APPROVED', 'EMPTY'] as const

/** Ranges of the number of days that something is overdue. */
export const dueDateClasses = [
  'NULL',
  'MORE_THEN_0',
  'MORE_THEN_10',
  'MORE_THEN_20',
  'MORE_THEN_30',
  'MORE_THEN_60',
  'MORE_THEN_90',
  'MORE_THEN_180',
  'MORE_THEN_360',
  'MORE_THEN_720',
] as const

export type EMailKind = 'UNBEKANNT' | 'EINGEHEND' | 'EINGEHEND_HTML' | 'AUSGEHEND' | 'ENTWURF_HTML' | 'ENTWURF'

export type MailAssignStatus =
  'NOT_YET_ASSIGNED' | 'ALREADY_ASSIGNED' | 'ITEM_IGNORED' | 'ASSIGNED_TO_OBJECT' | 'ASSIGNED_TO_OBJECT_AND_MAIL'

export const eInvoiceFormats = ['PDF', 'X_RECHNUNG', 'ZUG_FE_RD'] as const

export const invoiceForms = ['ELEKTRONISCH', 'PAPIER'] as const

/** States of the client only. Each stands for a condition on the travel expenses that contain the receipt. */
export const travelReceiptStates = ['parked', 'closed', 'booked'] as const
export type TravelReceiptState = (typeof travelReceiptStates)[number]

/** From low to high. */
export const priorities = [-1, 0, 1] as const
export const emailPriorities = ['NORMAL', 'LOW', 'HIGH'] as const

/** The kinds of rows in an ERP document. */
export const erpPositionKinds = [
  'STANDARD',
  'BEZUGSKOSTEN',
  'STUECKLISTE_OHNE_BERECHNUNG',
  'RABATTPOSITION',
  'INTERNE_STUECKLISTE',
  'BELEGZUSCHLAG',
  'BELEGRABATT',
  'AUTO_EK_PROZENT',
  'TITEL_INTERN',
  'INTERNE_POSITION',
  'TEILRECHNUNGSPOSITION',
  'TITEL_OHNE_NUMMER',
  'ZWISCHENSUMME',
  'TEXTZEILE',
  'STUECKLISTE',
  'UMWANDLUNGSHISTORIE',
  'EXCEL_ARTIKEL',
  'SEITENUMBRUCH',
  'TITEL',
  'TITELSUMME',
] as const
export type ErpPositionsArt = (typeof erpPositionKinds)[number]
