import { expect, test } from 'vitest'
import { assist, entriesOf, reductionOf } from './assistance.ts'

test('payment and cash discount are calculated from one another', () => {
  const steps = [
    ['paymentAmount', 100],
    ['discount', 3],
    ['discountAmount', 5],
    // more than the amount due
    ['discountAmount', 120],
  ] as const
  let state = { discount: 2, discountAmount: 0, paymentAmount: 0, typedAmount: 0 }
  const shown = steps.map(([field, value]) => {
    state = assist(state, field, value)
    return [state.paymentAmount, state.discountAmount]
  })
  expect(shown).toEqual([
    [100, 2],
    [97, 3],
    [95, 5],
    [95, 120],
  ])
})

test('a typed discount amount stays when the payment is typed after it', () => {
  const typed = { discount: 2, discountAmount: 0, paymentAmount: 0, typedAmount: 0 }
  const state = assist(assist(assist(typed, 'discountAmount', 20), 'paymentAmount', 98), 'paymentAmount', 980)
  expect([state.paymentAmount, state.discountAmount]).toEqual([980, 20])
})

test('books whole cents and no empty entries', () => {
  const typed = { discount: 3, discountAmount: 0, paymentAmount: 0, typedAmount: 0 }
  const summe = (state: typeof typed) => entriesOf(state, 'now').map((entry) => entry.summe)
  expect(summe(assist(typed, 'paymentAmount', 33.35))).toEqual([33.35, 1])
  expect(summe(assist(typed, 'discountAmount', 12.345))).toEqual([12.35])
  // Floating-point sums must not exceed the amount due by a fraction of a cent.
  expect(reductionOf({ ...typed, paymentAmount: 2.2, discountAmount: 1.1 })).toBe(3.3)
})
