/*
 * Checks the calculations of the payment assistant without rendering it. The first table replays
 * what a user types, field by field, and compares the resulting payment and discount. The other
 * tests cover the rounding of the entries to be stored and the check of their total against the
 * rest.
 */
import { expect, test } from 'vitest'
import { type Assistance, assist, entriesOf, mistakeIn, reductionOf } from './assistance.ts'

/**
 * Nothing typed yet. Cases override only the values that matter to them.
 */
const start: Assistance = { discount: 0, discountAmount: 0, paymentAmount: 0, typedAmount: 0 }

interface Case {
  what: string
  /** The cash discount of the supplier in percent. */
  agreed: number
  /** If it differs from the rest. */
  gross?: number
  /**
   * Below zero if the supplier owes money. It also serves as the gross amount if a case gives
   * none.
   */
  rest: number
  /** What the user types, in this order. */
  typed: Partial<Pick<Assistance, 'discount' | 'discountAmount' | 'paymentAmount'>>
  /**
   * The payment expected after the last input, which can differ from the typed one: 100 with a
   * discount of 5 becomes 95.
   */
  payment: number
  discount: number
}

/**
 * 3 percent of this is 37.6656. With the tolerance of one cent, up to 37.68 may stay open and
 * still count as discount.
 */
const full = 1255.52
// A payment of 1217.84 leaves 37.68, which becomes the discount, while 600 leaves 655.52, which is
// too much, so the discount stays 0. In the case of the last part, 3 percent of the gross 1000
// allows 30: 470 of 500 leaves just that, but 469 leaves 31 and gets no discount.
test.each<Case>([
  { what: 'bank amount', agreed: 3, rest: full, typed: { paymentAmount: 1217.85 }, payment: 1217.85, discount: 37.67 },
  { what: 'rounded up', agreed: 3, rest: full, typed: { paymentAmount: 1217.84 }, payment: 1217.84, discount: 37.68 },
  { what: 'freight excluded', agreed: 3, rest: full, typed: { paymentAmount: 1220 }, payment: 1220, discount: 35.52 },
  { what: 'whole invoice', agreed: 3, rest: full, typed: { paymentAmount: full }, payment: full, discount: 0 },
  { what: 'partial payment', agreed: 3, rest: full, typed: { paymentAmount: 600 }, payment: 600, discount: 0 },
  { what: 'no discount', agreed: 0, rest: full, typed: { paymentAmount: 1255 }, payment: 1255, discount: 0 },
  { what: 'too much', agreed: 3, rest: full, typed: { paymentAmount: 1300 }, payment: 1300, discount: 0 },
  { what: 'last part', agreed: 3, gross: 1000, rest: 500, typed: { paymentAmount: 470 }, payment: 470, discount: 30 },
  { what: 'second part', agreed: 3, gross: 1000, rest: 500, typed: { paymentAmount: 469 }, payment: 469, discount: 0 },
  {
    what: 'last part, then percentage',
    agreed: 0,
    gross: 1000,
    rest: 500,
    typed: { paymentAmount: 500, discount: 3 },
    payment: 470,
    discount: 30,
  },
  {
    what: 'small rest, then percentage',
    agreed: 0,
    gross: 1000,
    rest: 20,
    typed: { paymentAmount: 20, discount: 3 },
    payment: 19.4,
    discount: 0.6,
  },
  { what: 'credit note', agreed: 3, rest: -50, typed: { paymentAmount: 40 }, payment: 40, discount: 0 },
  { what: 'refund', agreed: 3, rest: -100, typed: { paymentAmount: -97 }, payment: -97, discount: -3 },
  { what: 'overpaid', agreed: 3, gross: 100, rest: -20, typed: { paymentAmount: -19 }, payment: -19, discount: 0 },
  {
    what: 'whole invoice, then percentage',
    agreed: 0,
    rest: full,
    typed: { paymentAmount: full, discount: 3 },
    payment: 1217.85,
    discount: 37.67,
  },
  {
    what: 'bank amount, then percentage',
    agreed: 0,
    rest: full,
    typed: { paymentAmount: 1217.85, discount: 3 },
    payment: 1217.85,
    discount: 37.67,
  },
  {
    what: 'whole invoice, then discount',
    agreed: 2,
    rest: 100,
    typed: { paymentAmount: 100, discountAmount: 5 },
    payment: 95,
    discount: 5,
  },
  {
    what: 'discount removed',
    agreed: 3,
    rest: full,
    typed: { paymentAmount: 1217.85, discountAmount: 0 },
    payment: 1217.85,
    discount: 0,
  },
  {
    what: 'discount before payment',
    agreed: 2,
    rest: 1000,
    typed: { discountAmount: 15, paymentAmount: 985 },
    payment: 985,
    discount: 15,
  },
])('payment and cash discount: $what', ({ agreed, rest, gross = rest, typed, payment, discount }) => {
  // Object.entries keeps the order in which the keys are written, so swapping them in a case
  // changes what is tested. Each step starts from the result of the one before, as in the
  // assistant.
  const state = (Object.entries(typed) as [keyof Case['typed'], number][]).reduce(
    (state, [field, value]) => assist(state, field, value, { gross, rest }),
    { ...start, discount: agreed },
  )
  // toEqual tells 0 from -0, so calculations with reversed signs must also end in a plain 0.
  expect([state.paymentAmount, state.discountAmount]).toEqual([payment, discount])
})

test('books whole cents and no empty entries', () => {
  const amounts = (state: Partial<Assistance>) => entriesOf({ ...start, ...state }, 'now').map(({ summe }) => summe)
  // 1.0005 is rounded to 1, while 33.35 must survive the multiplication by 100 unchanged.
  expect(amounts({ paymentAmount: 33.35, discountAmount: 1.0005 })).toEqual([33.35, 1])
  // Half a cent is rounded up, and the payment of 0 yields no entry.
  expect(amounts({ discountAmount: 12.345 })).toEqual([12.35])
  // A refund keeps both signs, so its entries raise the sum of payments by -100.
  expect(amounts({ paymentAmount: -97, discountAmount: -3 })).toEqual([-97, -3])
  // Floating-point sums must not exceed the amount due by a fraction of a cent.
  expect(reductionOf({ ...start, paymentAmount: 2.2, discountAmount: 1.1 })).toBe(3.3)
})

// With equal signs only the size counts, and the exact rest is allowed. An opposite sign moves the
// balance away from zero. At a rest of 0, a positive total is above the rest and a negative one
// raises it.
test.each<[total: number, rest: number, mistake: ReturnType<typeof mistakeIn>]>([
  [0, 100, undefined],
  [100, 100, undefined],
  [101, 100, 'ABOVE_REST'],
  [1, 0, 'ABOVE_REST'],
  [-50, 100, 'RAISES_REST'],
  [-50, 0, 'RAISES_REST'],
  [-50, -50, undefined],
  [-51, -50, 'ABOVE_REST'],
  [50, -50, 'RAISES_REST'],
])('registering %d with a rest of %d: %s', (total, rest, mistake) => expect(mistakeIn(total, rest)).toBe(mistake))
