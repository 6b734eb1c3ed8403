import { expect, it } from 'vitest'
import {
  formatNumber,
  numberToEdit,
  parseHours,
  parseLocalizedNumber,
  parseRecordNumber,
  parseTypedNumber,
} from './numbers.ts'
import { setLanguage } from './texts.ts'

it.each([
  [1234.5, {}, '1.234,50'],
  [undefined, {}, ''],
  [null, {}, ''],
  [0, {}, '0,00'],
  [-0.001, {}, '0,00'],
  [2.675, { maximum: 0 }, '3'],
  [1.23456, { minimum: 0, maximum: 4 }, '1,2346'],
  [1, { minimum: 4 }, '1,0000'],
])('shows %s with %o as "%s"', (value, digits, text) => expect(formatNumber(value, digits)).toBe(text))

it.each([
  // a single comma is the decimal sign
  ['12,50', 12.5],
  ['1,125', 1.125],
  ['12,', 12],
  [',5', 0.5],
  // a single point is the decimal sign, unless three digits follow and there are four to six in total
  ['12.50', 12.5],
  ['1250.5', 1250.5],
  ['1.250', 1250],
  ['080.000', 80_000],
  ['123.456', 123_456],
  ['1250.500', 1250.5],
  ['0.375', 0.375],
  ['.375', 0.375],
  ['1.2500', 1.25],
  // the last of two different separators is the decimal sign
  ['1.234,5', 1234.5],
  ['1,234.50', 1234.5],
  ['1,234.567', 1234.567],
  ['1.234.567,8', 1_234_567.8],
  // a repeated separator separates thousands
  ['1.234.567', 1_234_567],
  ['1,234,567', 1_234_567],
  // signs, units and spaces around the number
  ['-1.234', -1234],
  ['€ -5,00', -5],
  ['−5 €', -5],
  ['1 234,50 EUR', 1234.5],
  ['12,- €', 12],
  ['12,50.', 12.5],
  ['-', 0],
  ['abc', 0],
  ['', 0],
  [undefined, 0],
  [7.25, 7.25],
  // up to four decimals
  ['0,00005', 0.0001],
  ['1,00495', 1.005],
])('reads "%s" as %s', (text, number) => expect(parseLocalizedNumber(text)).toBe(number))

it.each([
  ['1.234.567,8', 1_234_567.8],
  ['€ -1 234,50', -1234.5],
  ['12,- €', 12],
  [',5', 0.5],
  ['12,50.', 12.5],
  ['-', null],
  ['50-', -50],
  ['1.234,50 - EUR', -1234.5],
  ['12,500', 12.5],
  ['1.234.567', 1_234_567],
  ['1.5.0', undefined],
  ['2.500.00', undefined],
  ['1,234,56', undefined],
  ['12,,50', undefined],
  ['10-12', undefined],
  ['–5 €', -5],
  ['10 000', 10_000],
  // units
  ['12,50 EUR', 12.5],
  ['12,50 €/Stk.', 12.5],
  ['EUR 12,50', 12.5],
  ['$1,234.50', 1234.5],
  ['5%', 5],
  ['1.250 Stk.', 1250],
  ['7 kg', 7],
  ['1.5h', 1.5],
  ['14 Tage', 14],
  // what has another meaning than the number alone
  ['ca. 500', undefined],
  ['~500', undefined],
  ['>500', undefined],
  ['(500)', undefined],
  ['1e3', undefined],
  ['2x4', undefined],
  ['5+3', undefined],
  ['3 1/2', undefined],
  ['2½', undefined],
  ['45 Tsd', undefined],
  ['45 T€', undefined],
  ['45 TEUR', undefined],
  ['3k', undefined],
  ['2 Mio', undefined],
  ['2 Mio. €', undefined],
  ['5m', undefined],
  ['500 netto', undefined],
  ['90 min', undefined],
  ['12 50', undefined],
  ['12a5', undefined],
  ['abc', undefined],
  ['?', undefined],
])('reads "%s" in a number field as %s', (text, number) => expect(parseTypedNumber(text)).toBe(number))

it.each([
  ['5 %', '%', 5],
  ['5 €', '%', undefined],
  ['5 %', '€', undefined],
  ['100 USD', '€', undefined],
  ['100 PLN', 'PLN', 100],
  ['2 days', 'Std.', undefined],
  ['2 hours', 'Std.', 2],
  ['3 Stück', 'Stk.', 3],
  ['6 kg', 'm', undefined],
  ['6 m', 'm', 6],
  ['6 kg', '', undefined],
  ['5 Stk.', '100 Stk.', undefined],
  ['12,50 €/Stk.', '€/Stk.', 12.5],
  ['12,50 €', '€/Stk.', 12.5],
  ['12,50 €/kg', '€/Stk.', undefined],
  ['5 Stk.', '€/Stk.', undefined],
])('reads "%s" beside "%s" as %s', (text, shown, number) =>
  expect(parseTypedNumber(text, undefined, shown)).toBe(number),
)

it('reads a comma before three digits as a decimal sign only in German, or where decimals were', async () => {
  const typed = ['12,500', '-1,125 €', '0,375', '12,50', '12,5000', '1,250.5', '1.250']
  const read = (over?: number) => typed.map((text) => parseTypedNumber(text, undefined, undefined, over))
  expect(read()).toEqual([12.5, -1.125, 0.375, 12.5, 12.5, 1250.5, 1250])
  await setLanguage('en')
  expect(read()).toEqual([12_500, -1125, 0.375, 12.5, 12.5, 1250.5, 1250])
  expect(read(45)).toEqual(read())
  expect(read(1.5)).toEqual([12.5, -1.125, 0.375, 12.5, 12.5, 1250.5, 1250])
  await setLanguage('de')
})

it('reads whole numbers and cents', () => {
  expect(['2.5', '2,4', '1.250', '0.375'].map((text) => parseLocalizedNumber(text, 0))).toEqual([3, 2, 1250, 0])
  expect(parseLocalizedNumber('-1,005', 2)).toBe(-1.01)
})

it.each([
  ['1:30', 1.5],
  [' 0:20 ', 0.3333],
  ['1:', 1],
  ['1,5', 1.5],
  ['12.50', 12.5],
  ['01:30 h', 1.5],
  ['1h 30', 1.5],
  ['1 Std. 30 min', 1.5],
  ['90 min', 1.5],
  ['1,5 h', 1.5],
  ['', null],
  ['3 Tage', undefined],
  ['1,5 min', undefined],
  ['1:300', undefined],
])('reads "%s" as %s hours', (text, hours) => expect(parseHours(text)).toBe(hours))

it.each([
  [1234.5, 0, '1234,5'],
  [1234.5, 2, '1234,50'],
  [0.012345, 2, '0,012345'],
  [0.1 + 0.2, 0, '0,3'],
  [null, 2, ''],
])('edits %s with at least %s decimals as "%s"', (value, decimals, text) =>
  expect(numberToEdit(value, decimals)).toBe(text),
)

it.each([
  ['10 302', 10302],
  ['12.345', 12345],
  ['0815', 815],
  ['4711b', '4711b'],
  [' ', undefined],
])('reads the number of a record: "%s"', (typed, number) => expect(parseRecordNumber(typed)).toBe(number))
