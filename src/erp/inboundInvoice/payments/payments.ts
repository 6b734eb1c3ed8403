import { useWatch } from 'react-hook-form'
import { useReadRecords } from '../../../data/readRecords.ts'
import type { AnyRecord } from '../../../data/request.ts'
import { useDataMutation } from '../../../data/save.ts'
import { useMask } from '../../../masks/mask.tsx'
import { isNewEntry } from '../../../masks/record/recordLists.ts'
import type { FormValues } from '../../../masks/record/values.ts'
import { cents } from './assistance.ts'

export const paidInvoiceFields = {
  id: null,
  rNumber: null,
  rNumberAtSupplier: null,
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

/** Bank statements contain the supplier's number. */
export const nameOfInvoice = ({ rNumber, rNumberAtSupplier, note }: FormValues) =>
  [rNumber, rNumberAtSupplier, note].filter(Boolean).join(' | ')

export const sumOfPayments = (payments: readonly AnyRecord[] | null | undefined) =>
  (payments ?? []).reduce((sum, { amount }) => sum + Number(amount ?? 0), 0)

/** The open amount of the invoice, counting also the changes of the payments that are not saved yet. */
export function useRest(): number {
  const { data: stored } = useMask()
  const payments = useWatch({ name: 'payments' })
  return cents((stored?.remainingAmount ?? 0) + sumOfPayments(stored?.payments) - sumOfPayments(payments))
}

/** Whether the user has entered something: Tab in the last cell of the table adds a payment without any values. */
export const isFilled = ({ amount, ledgerAccount, text }: AnyRecord) => !!(amount || ledgerAccount || text)

/** Converts a payment to the server's input. */
export const toPaymentInput = (payment: FormValues) => ({
  ...(!isNewEntry(payment) && { code: payment.id }),
  benutzerCode: payment.user?.id,
  buchungsDatum: payment.bookingDate,
  summe: payment.amount,
  notiz: payment.text,
  sachkontoCode: payment.ledgerAccount?.id,
})

type PaymentInput = Pick<ReturnType<typeof toPaymentInput>, 'summe' | 'buchungsDatum'>

/** Adds or deletes payments of an invoice at once. Resolves to whether that succeeded. */
export function useChangePayments(invoiceId: number) {
  const [save] = useDataMutation({ entity: 'inboundInvoice', responseData: { id: null } })
  const read = useReadRecords()
  return async (payments: { add?: readonly PaymentInput[]; delete?: readonly number[] }) => {
    const { add } = payments
    const find = async () => {
      const [invoice] = await read({
        untyped: true,
        entity: 'inboundInvoice',
        data: { id: null, payments: [{ bookingDate: null, amount: null }] },
        filter: [{ id: { $eq: invoiceId } }],
      })
      return add!.every((one) => invoice?.payments.some(isPayment(one))) ? invoice : undefined
    }
    const { saved } = await save({ id: invoiceId }, { relations: { payments }, ...(add && { find }) })
    return !!saved
  }
}

/** The time of the booking tells equal payments apart. */
const isPayment =
  ({ summe, buchungsDatum }: PaymentInput) =>
  ({ amount, bookingDate }: AnyRecord) =>
    amount === summe && Date.parse(bookingDate) === Date.parse(buchungsDatum)
