/** The values of the payment assistant. */
export interface Assistance {
  /** In percent. */
  discount: number
  discountAmount: number
  paymentAmount: number
  /** The payment as typed, before the discount is subtracted. */
  typedAmount: number
  /** The user has typed the discount amount, so a new payment does not calculate it. */
  isOwnDiscount?: boolean
}

const cents = (amount: number) => Math.round(Number((amount * 100).toPrecision(12))) / 100

/** Calculates the other two values after the user has typed one. */
export function assist(
  before: Assistance,
  field: 'discount' | 'discountAmount' | 'paymentAmount',
  value: number,
): Assistance {
  const { discount, paymentAmount, typedAmount, isOwnDiscount } = before
  switch (field) {
    case 'paymentAmount': {
      const discountAmount = isOwnDiscount ? before.discountAmount : cents((value * discount) / 100)
      return { ...before, typedAmount: value, paymentAmount: value, discountAmount }
    }
    case 'discountAmount': {
      const rest = cents(typedAmount - value)
      return {
        ...before,
        discountAmount: value,
        paymentAmount: rest > 0 ? rest : paymentAmount,
        isOwnDiscount: value > 0,
      }
    }
    case 'discount': {
      const discountAmount = cents((typedAmount * value) / 100)
      return {
        ...before,
        discount: value,
        discountAmount,
        paymentAmount: cents(typedAmount - discountAmount),
        isOwnDiscount: false,
      }
    }
  }
}

/** The entries to store: payment and discount, each only if it is above zero. */
export const entriesOf = ({ paymentAmount, discountAmount }: Assistance, now: string) =>
  [paymentAmount, discountAmount].map(cents).flatMap((summe) => (summe > 0 ? [{ summe, buchungsDatum: now }] : []))

/** The amount by which the entries reduce the open balance. */
export const reductionOf = (state: Assistance) => cents(entriesOf(state, '').reduce((sum, { summe }) => sum + summe, 0))
