import { userEvent } from '@testing-library/user-event'
import { describe, expect, it } from 'vitest'
import { applyNumberFormat, formatNumber, formatNumberInput, parseLocalizedNumber } from './numbers.ts'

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
  ['1.234,5', 'de', 1234.5],
  ['1,234.5', 'en', 1234.5],
  ['-0,5', 'de', -0.5],
  ['12 €', 'de', 12],
  ['abc', 'de', 0],
  ['', 'de', 0],
  [undefined, 'de', 0],
  [7.25, 'de', 7.25],
])('reads %s in "%s" as %s', (text, locale, value) => expect(parseLocalizedNumber(text, locale)).toBe(value))

const amount = { maximumFractionDigits: 2, minimumFractionDigits: 2 }

describe('a number input', () => {
  it.each([
    // typed or pasted text, shown while typing, shown after leaving the field, value in the form
    ['1234', '1.234', '1.234,00', 1234],
    ['1234,5', '1.234,5', '1.234,50', 1234.5],
    ['1.234,5', '1.234,5', '1.234,50', 1234.5],
    ['12,', '12,', '12,00', 12],
    [',5', ',5', ',50', 0.5],
    ['1,2,3', '1,23', '1,23', 1.23],
    ['12a3', '123', '123,00', 123],
    ['-1234', '-1.234', '-1.234,00', -1234],
    ['-', '-', '', 0],
    ['5-3', '53', '53,00', 53],
    ['€ 1.234,567', '1.234,56', '1.234,56', 1234.56],
    ['€ -5,00', '-5,00', '-5,00', -5],
    ['−5 €', '-5', '-5,00', -5],
    ['€', '', '', 0],
    ['', undefined, undefined, 0],
  ])('typing "%s" shows "%s", then "%s", and stores %s', (text, typing, finished, value) => {
    expect(formatNumberInput(text, amount)).toBe(typing)
    expect(formatNumberInput(text, { ...amount, isFinished: true })).toBe(finished)
    expect(parseLocalizedNumber(finished)).toBe(value)
  })

  it.each([
    [1234.5, amount, '1.234,50'],
    [2.678, amount, '2,68'],
    [1.23456, { maximumFractionDigits: 5 }, '1,23456'],
    [12.5, {}, '13'],
    ['12,5', {}, '12'],
    ['12', { minimumFractionDigits: 2 }, '12,00'],
    [1234.5, { ...amount, locale: 'en' }, '1,234.50'],
    [undefined, amount, undefined],
  ])('shows the stored %s with %o as "%s"', (value, format, text) =>
    expect(formatNumberInput(value, { ...format, isFinished: true })).toBe(text),
  )

  it('keeps the caret before the same digits', () => {
    const input = document.createElement('input')
    input.value = '1234567'
    input.setSelectionRange(4, 4)
    expect(applyNumberFormat(input)).toBe('1.234.567')
    expect([input.value, input.selectionStart]).toEqual(['1.234.567', 6])
    input.value = ''
    expect(applyNumberFormat(input)).toBeUndefined()
  })

  it('Backspace also deletes across a thousands separator', async () => {
    const input = document.body.appendChild(document.createElement('input'))
    input.oninput = (event) => applyNumberFormat(input, undefined, (event as InputEvent).inputType)
    await userEvent.type(input, '1234567')
    await userEvent.type(input, '{Backspace>4/}', { initialSelectionStart: 6, initialSelectionEnd: 6 })
    expect(input.value).toBe('567')
    input.remove()
  })
})
