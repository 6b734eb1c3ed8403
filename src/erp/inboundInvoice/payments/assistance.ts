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

export const cents = (amount: number) => Math.round(Number((amount * 100).toPrecision(12))) / 100

/** The whole amount of an invoice, and what is still open. The percentage applies to the whole amount. */
export interface Due {
  gross: number
  rest: number
}

/** Calculates the other values after the user has typed one, so that payment and discount add up to the open amount. */
export function assist(
  before: Assistance,
  field: 'discount' | 'discountAmount' | 'paymentAmount',
  value: number,
  due: Due,
): Assistance {
  if (due.rest < 0) {
    // The supplier pays: the same calculation with the opposite signs. An overpaid invoice has no discount.
    const opposite = { gross: Math.max(0, -due.gross), rest: -due.rest }
    return negated(assist(negated(before), field, field === 'discount' ? value : -value, opposite))
  }
  const next = { ...before, [field]: value }
  const { typedAmount, discount } = next
  switch (field) {
    case 'paymentAmount': {
      const discountAmount = before.isOwnDiscount ? before.discountAmount : missing(value, discount, due)
      return { ...next, typedAmount: value, discountAmount }
    }
    case 'discountAmount':
      return { ...next, paymentAmount: besides(value, typedAmount, due.rest), isOwnDiscount: !!value }
    case 'discount': {
      const discountAmount = missing(typedAmount, value, due) || discountOf(typedAmount, value, due)
      return {
        ...next,
        discountAmount,
        paymentAmount: besides(discountAmount, typedAmount, due.rest),
        isOwnDiscount: false,
      }
    }
  }
}

const negated = (state: Assistance): Assistance => ({
  ...state,
  discountAmount: 0 - state.discountAmount,
  paymentAmount: 0 - state.paymentAmount,
  typedAmount: 0 - state.typedAmount,
})

/** What the payment leaves open, if that is not more than the discount allows. Suppliers round in different ways. */
function missing(payment: number, percent: number, { gross, rest }: Due) {
  const open = cents(rest - payment)
  return payment > 0 && percent > 0 && open > 0 && open <= cents((gross * percent) / 100 + 0.01) ? open : 0
}

/** The last payment takes the discount of the whole invoice, every other one only its own. */
function discountOf(payment: number, percent: number, { gross, rest }: Due) {
  const whole = cents((gross * percent) / 100)
  return payment === rest && whole < rest ? whole : cents((payment * percent) / 100)
}

/** The typed payment, less the discount if both together are more than the rest. */
function besides(discountAmount: number, typedAmount: number, rest: number) {
  const isTooMuch = typedAmount <= rest && cents(typedAmount + discountAmount) > rest
  return isTooMuch && discountAmount < rest ? cents(rest - discountAmount) : typedAmount
}

/** The entries to store: payment and discount, below zero if the supplier pays. */
export const entriesOf = ({ paymentAmount, discountAmount }: Assistance, now: string) =>
  [paymentAmount, discountAmount].map(cents).flatMap((summe) => (summe ? [{ summe, buchungsDatum: now }] : []))

/** The amount by which the entries reduce the open balance. */
export const reductionOf = (state: Assistance) => cents(entriesOf(state, '').reduce((sum, { summe }) => sum + summe, 0))

/** Whether the amount is more than the rest, or changes it in the wrong direction. */
export function mistakeIn(total: number, rest: number): 'ABOVE_REST' | 'RAISES_REST' | undefined {
  if (total < 0 ? rest >= 0 : total && rest < 0) return 'RAISES_REST'
  return Math.abs(total) > Math.abs(rest) ? 'ABOVE_REST' : undefined
}
