import type { TravelReceiptState } from './enums.ts'
import type { AnyRecord } from './request.ts'

/** A receipt has the state of its travel expense report. */
export const travelReceiptState = (report: AnyRecord | null | undefined): TravelReceiptState =>
  !report?.closedByuserid ? 'parked' : report.insertionREDate ? 'booked' : 'closed'
