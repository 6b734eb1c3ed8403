import type { TravelReceiptState } from './enums.ts'
import type { AnyRecord } from './request.ts'

/** A receipt goes the way of the report that it belongs to. */
export const travelReceiptState = (report: AnyRecord | null | undefined): TravelReceiptState =>
  !report?.closedByuserid ? 'parked' : report.insertionREDate ? 'booked' : 'closed'
