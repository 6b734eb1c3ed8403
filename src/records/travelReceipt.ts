import { travelReceiptState } from '../data/travel.ts'
import { defineRecord, required } from '../masks/record/record.ts'

/**
 * The effects of the kind and the currency are in the form: they need the accounts, and no other screen edits these
 * fields.
 */
export const travelReceiptRecord = defineRecord({
  entity: 'travelReceipts',
  idLinks: {
    project: { to: 'projectId', empty: 0 },
    costCenter: { to: 'costCenterId', empty: 0 },
    currency: { to: 'currencyId', empty: 0 },
    paymentMethod: { to: 'paymentKind', empty: 0 },
    receiptKind: { to: 'receiptKindId', empty: 0 },
    receiptKindTravelCost: { to: 'receiptKindTravelCostId', empty: 0 },
  },
  checks: {
    paymentMethod: required('paymentMethod'),
    receiptKind: required('receiptKind'),
    travelExpenses: {
      of: { description: null, project: { id: null }, travelExpenses: { closedByuserid: null, insertionREDate: null } },
      isWrong: (values, opened) =>
        travelReceiptState(opened.travelExpenses) !== 'parked' &&
        (values.description !== opened.description || values.project?.id !== opened.project?.id),
      message: 'ALERTS.TRAVEL_RECEIPT_LOCKED',
    },
  },
})
