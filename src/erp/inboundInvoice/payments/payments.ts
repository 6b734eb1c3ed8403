import { useCallback } from 'react'
import type { AnyRecord } from '../../../data/request.ts'
import { useDataMutation } from '../../../data/save.ts'
import type { FormValues } from '../../../masks/record/values.ts'

export const paidInvoiceFields = {
  id: null,
  rNumber: null,
  note: null,
  date: null,
  dueDate: null,
  supplier: { id: null, number: null, name: null, street: null, postalCode: null, city: null },
  currency: { id: null, name: null },
  course: null,
  skontoPercent: null,
  skontoDate: null,
  payments: [
    {
      id: null,
      bookingDate: null,
      datevDate: null,
      amount: null,
      ledgerAccount: { id: null, name: null, number: null },
      text: null,
      user: { id: null, displayName: null },
    },
  ],
  grossAmount: null,
  remainingAmount: null,
} as const

export const nameOfInvoice = ({ rNumber, note }: FormValues) => [rNumber, note].filter(Boolean).join(' | ')

export const NEW_PAYMENT_ID_PREFIX = 'NEW_'
/** Whether the payment is not stored yet. */
export const isNew = ({ id }: AnyRecord) => String(id).startsWith(NEW_PAYMENT_ID_PREFIX)

/** Converts a payment to the server's input. */
export const toPaymentInput = (payment: FormValues) => ({
  ...(!isNew(payment) && { code: payment.id }),
  benutzerCode: payment.user?.id,
  buchungsDatum: payment.bookingDate,
  summe: payment.amount,
  notiz: payment.text,
  sachkontoCode: payment.ledgerAccount?.id,
})

/** Adds or deletes payments of an invoice at once. Resolves to whether that succeeded. */
export function useChangePayments(invoiceId: number) {
  const [save] = useDataMutation({ entity: 'inboundInvoice', responseData: { id: null } })
  return useCallback(
    async (payments: { add: readonly object[] } | { delete: readonly number[] }) =>
      !(await save({ id: invoiceId }, { relations: { payments } })).failed,
    [save, invoiceId],
  )
}
