/** What is being paid now, and what is kept as cash discount. */
export interface Assistance {
  /** In per cent. */
  discount: number
  discountAmount: number
  paymentAmount: number
  /** The payment as it was typed, from which a discount is taken. */
  typedAmount: number
}

const cents = (amount: number) => Math.round(Number((amount * 100).toPrecision(12))) / 100

/** One of the three was typed: the others follow. */
export function assist(
  before: Assistance,
  field: 'discount' | 'discountAmount' | 'paymentAmount',
  value: number,
): Assistance {
  const { discount, paymentAmount, typedAmount } = before
  switch (field) {
    case 'paymentAmount':
      return { ...before, typedAmount: value, paymentAmount: value, discountAmount: cents((value * discount) / 100) }
    case 'discountAmount': {
      const rest = cents(typedAmount - value)
      return { ...before, discountAmount: value, paymentAmount: rest > 0 ? rest : paymentAmount }
    }
    case 'discount': {
      const discountAmount = cents((typedAmount * value) / 100)
      return { ...before, discount: value, discountAmount, paymentAmount: cents(typedAmount - discountAmount) }
    }
  }
}

/** What the server is to keep: the payment and the discount, each if there is one. */
export const entriesOf = ({ paymentAmount, discountAmount }: Assistance, now: string) =>
  [paymentAmount, discountAmount].map(cents).flatMap((summe) => (summe > 0 ? [{ summe, buchungsDatum: now }] : []))

/** How much less is left to pay. */
export const reductionOf = (state: Assistance) => cents(entriesOf(state, '').reduce((sum, { summe }) => sum + summe, 0))
