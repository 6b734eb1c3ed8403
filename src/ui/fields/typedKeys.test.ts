import { afterEach, expect, it, vi } from 'vitest'
import {
  birthDateSections,
  comingDateSections,
  dateSections,
  nearDateSections,
  pastDateSections,
} from './dateSections.ts'
import { durationSections } from './durationSections.ts'
import { type SectionFormat, sectionAt, sectionRange } from './sectionFormat.ts'
import { endOfPeriod, proposedTimeSections, timeSections } from './timeSections.ts'
import { completed, pressKey, readPasted, type SectionState } from './typedKeys.ts'

afterEach(() => void vi.useRealTimers())

const keyNames: Record<string, string> = {
  '<': 'ArrowLeft',
  '>': 'ArrowRight',
  '^': 'ArrowUp',
  v: 'ArrowDown',
  T: 'Tab',
}

/** Types into a field with a value. Returns the shown text, the selected section and the texts reported to the form. */
function type(format: SectionFormat, value: string, keys: string) {
  let state: SectionState = { text: value || format.blank, section: 0, isFinished: false }
  const heard: string[] = []
  for (const key of keys) {
    const next = pressKey(format, state, keyNames[key] ?? (key === 'B' ? 'Backspace' : key))
    state = next ?? state
    if (next?.isFinished && format.isValid(state.text)) heard.push(state.text)
  }
  return [state.text, state.section, heard]
}

const thisYear = new Date().getFullYear()

it.each([
  // value, typed keys (< > ^ v arrows, B backspace), shown text, selected section, texts reported to the form
  ['', '15032024', '15.03.2024', 2, ['15.03.2024']],
  ['', '15', '15.__.____', 1, []],
  ['', '15.03.2024', '15.03.2024', 2, ['15.03.2024']],
  ['', '5.3.2024', '05.03.2024', 2, ['05.03.2024']],
  ['', '5,3,2024', '05.03.2024', 2, ['05.03.2024']],
  ['15.02.2024', '31', '31.02.2024', 1, []],
  ['15.02.2024', '3103', '31.03.2024', 2, []],
  ['15.03.2024', '1', '01.03.2024', 0, []],
  ['15.03.2024', '1>', '01.03.2024', 1, []],
  ['15.03.2024', '1><5', '05.03.2024', 1, []],
  ['', '532027', '05.03.2027', 2, ['05.03.2027']],
  ['15.03.2024', '45', '04.05.2024', 2, []],
  ['15.03.2024', '32', '03.02.2024', 2, []],
  ['15.03.2024', '00', '00.03.2024', 1, []],
  ['24.12.2026', '>>30.11.2027', '30.11.2027', 2, ['30.11.2027']],
  ['24.12.2026', '>30.11.2027', '30.11.2027', 2, ['30.11.2027']],
  ['24.12.2026', '>11.2027', '24.11.2027', 2, ['24.11.2027']],
  ['', '15.03.202416.04.2025', '16.04.2025', 2, ['15.03.2024', '16.04.2025']],
  ['', '12.18.2026', '12.18.2026', 2, []],
  ['', '2027-01-05', '05.01.2027', 0, ['05.01.2027']],
  ['24.12.2026', '2027/1/5', '05.01.2027', 0, ['05.01.2027']],
  ['24.12.2026', '>>2027.01.05', '05.01.2027', 0, ['24.12.2027', '24.12.2027', '05.01.2027']],
  ['24.12.2026', '>2027-0105', '05.01.2027', 0, ['05.01.2027']],
  ['', '2027-13-05', '05.13.2027', 0, []],
  ['', '2012.2026', '20.12.2026', 2, ['20.12.2026']],
  ['', '2>1>2027', '02.01.2027', 2, ['02.01.2027']],
  ['15.03.2024', '>>2', '15.03.2___', 2, []],
  ['15.03.2024', '>>20<>25', '15.03.25__', 2, []],
  ['15.03.2024', '>>27 14', '27.01.4___', 2, []],
  ['15.03.2024', '>>20252026', '15.03.2026', 2, ['15.03.2025', '15.03.2026']],
  ['15.03.2024', '>B', '15.__.2024', 1, []],
  ['15.03.2024', '>>BBB', '__.__.____', 0, []],
  ['31.03.2024', '^', '01.03.2024', 0, ['01.03.2024']],
  ['01.01.2024', 'v', '31.01.2024', 0, ['31.01.2024']],
  ['01.01.2024', '>v', '01.12.2024', 1, ['01.12.2024']],
  ['01.12.2024', '>^', '01.01.2024', 1, ['01.01.2024']],
  ['15.03.2024', '>>0930', '15.03.0930', 2, []],
  ['29.02.2024', '>>^', '29.02.2025', 2, []],
  ['', '^>^>^', `01.01.${thisYear}`, 2, [`01.01.${thisYear}`]],
  ['15.03.2024', '>>2^', `15.03.${thisYear}`, 2, [`15.03.${thisYear}`]],
  ['15.03.2024', '<<<', '15.03.2024', 0, []],
  ['15.03.2024', 'x<<<', 'x', 0, []],
  ['15.03.2024', '>>>>', '15.03.2024', 2, []],
])('date "%s" after %s: %s', (value, keys, ...result) => expect(type(dateSections, value, keys)).toEqual(result))

it.each([
  ['', '0815', '08:15', 1, ['08:15']],
  ['', '8:15', '08:15', 1, ['08:15']],
  ['', '0000', '00:00', 1, ['00:00']],
  ['10:59', '>^', '10:00', 1, ['10:00']],
  ['23:30', '^', '00:30', 0, ['00:30']],
  ['00:30', 'v', '23:30', 0, ['23:30']],
  ['', '930', '09:30', 1, ['09:30']],
  ['10:30', '25', '02:05', 1, []],
  ['10:30', '2400', '00:00', 1, ['00:00']],
  ['02:30', '>45 pm', '14:45', 1, ['02:45', '02:45', '14:45', '14:45']],
  ['10:30', '>75', '10:75', 1, ['10:07']],
  ['13:30', '14', '14:30', 1, []],
  ['13:30', '2 pm', '14:00', 0, []],
  ['13:30', '14 Uhr', '14:00', 1, []],
  ['13:30', '14h', '14:00', 1, []],
  ['10:30', '>9:15', '09:15', 1, ['10:09', '09:15']],
  ['10:30', '25:00', '25:00', 1, []],
  ['10:30', '22-6', '22:00', 1, []],
  ['10:30', '22-30', '22:30', 1, ['22:30']],
  ['10:30', 'B', '__:30', 0, []],
  ['10:00', '>B', '10:__', 1, []],
  ['10:00', '>BB', '__:__', 0, []],
  ['10:30', 'B9', '09:30', 1, []],
  ['10:15', '17B24B05', '12:05', 1, ['12:05']],
  ['10:15', '14;B:30', '14:30', 1, ['14:30']],
  ['10:15', '930]B', '09:30', 1, ['09:30', '09:30']],
])('time "%s" after %s: %s', (value, keys, ...result) => expect(type(timeSections, value, keys)).toEqual(result))

it.each([
  ['8', '08:00'],
  ['12', '12:00'],
  ['1215', '12:15'],
  ['>30', '14:30'],
])('proposed time 14:47 after %s: %s', (keys, text) => expect(type(proposedTimeSections, '14:47', keys)[0]).toBe(text))

it('finds the end of a period typed as a time', () => {
  const ends = ['8-12', '8-12:30', '9:30 bis 10', '2-4 pm', '22-6', '9-30', '8:30:15', '14 Uhr'].map(endOfPeriod)
  expect(ends).toEqual(['12:00', '12:30', '10:00', '16:00', '06:00', undefined, undefined, undefined])
})

it.each([
  ['00:00', '0830', '08:30', 1, '08:30'],
  ['00:00', '0130', '01:30', 1, '01:30'],
  ['00:00', '8:15', '08:15', 1, '08:15'],
  ['01:00', '>30', '01:30', 1, '01:30'],
  ['00:00', '8', '08:00', 0, '08:00'],
  ['00:00', '12', '12:00', 1, '12:00'],
  ['00:00', '130', '01:30', 1, '01:30'],
  ['00:00', '1,5', '01:30', 1, '01:30'],
  ['00:00', '1.5', '01:30', 1, '01:30'],
  ['00:00', ',5', '00:30', 1, '00:30'],
  ['00:00', '1,05', '01:03', 1, '01:03'],
  ['00:00', '4,25', '04:15', 1, '04:15'],
  ['00:00', '1.50', '01:30', 1, '01:30'],
  ['00:00', '0,75', '00:45', 1, '00:45'],
  ['00:00', '0,125', '00:08', 1, '00:08'],
  ['00:00', '4:25', '04:25', 1, '04:25'],
  ['00:00', '425', '04:25', 1, '04:25'],
  ['00:00', '1,75', '01:45', 1, '01:45'],
  ['08:30', '>1:30', '01:30', 1, '01:30'],
  ['08:30', '>1,5', '01:30', 1, '01:30'],
  ['00:00', '>90', '01:30', 1, '01:30'],
  ['08:30', 'T4', '08:04', 1, '08:04'],
  ['98:59', '^^>^', '99:59', 1, '99:59'],
  ['00:00', 'v>v', '00:00', 1, '00:00'],
  ['12:30', 'B>B', '01:03', 1, '01:03'],
  ['00:00', '15 min', '00:15', 1, '00:15'],
  ['08:30', '5min', '00:05', 1, '00:05'],
  ['00:00', '90 m', '01:30', 1, '01:30'],
  ['00:00', '120 min', '02:00', 1, '02:00'],
  ['00:00', '1 Std. 20 min', '01:20', 1, '01:20'],
  ['00:00', '2h', '02:00', 1, '02:00'],
  ['00:00', '1,5 h', '01:30', 1, '01:30'],
  ['00:00', '1 hour 30 minutes', '01:30', 1, '01:30'],
])('duration "%s" after %s: %s', (value, keys, text, section, heard) => {
  const [shown, selected, all] = type(durationSections, value, keys)
  expect([shown, selected, (all as string[]).at(-1)]).toEqual([text, section, heard])
})

it('finds the section at the caret', () => {
  expect([0, 1, 2, 3, 5, 6, 10].map((caret) => sectionAt(dateSections, caret))).toEqual([0, 0, 0, 1, 1, 2, 2])
  expect([0, 1, 2].map((section) => sectionRange(dateSections, section))).toEqual([
    { start: 0, end: 2 },
    { start: 3, end: 5 },
    { start: 6, end: 10 },
  ])
})

it('accepts pasted text only if it could have been typed', () => {
  const cases: [SectionFormat, pasted: string, text?: string][] = [
    [dateSections, ' 18.12.2026\n', '18.12.2026'],
    [dateSections, '5.3.26', '05.03.2026'],
    [dateSections, '5.1.', `05.01.${thisYear}`],
    [dateSections, '532027', '05.03.2027'],
    [birthDateSections, '12.05.75', '12.05.1975'],
    [birthDateSections, '12.05.05', '12.05.2005'],
    [birthDateSections, '28.12.'],
    [dateSections, '12.18.2026'],
    [dateSections, '31.02.2026'],
    [dateSections, '2026-12-18', '18.12.2026'],
    [dateSections, 'Fr., 18. 12. 2026, 9:30 Uhr', '18.12.2026'],
    [dateSections, '2026-12-18T09:30', '18.12.2026'],
    [dateSections, 'Mo., 5.1., 14:30 Uhr', `05.01.${thisYear}`],
    [dateSections, '5.1. 14:30', `05.01.${thisYear}`],
    [dateSections, '5.1. 14.30 Uhr', `05.01.${thisYear}`],
    [dateSections, '5. Januar 14 Uhr', `05.01.${thisYear}`],
    [dateSections, 'am 18.'],
    [timeSections, '8:30', '08:30'],
    [timeSections, '25:00'],
    [durationSections, '12:45', '12:45'],
    [durationSections, '1,5', '01:30'],
    [durationSections, '00:45 h', '00:45'],
    [timeSections, '09:30 Uhr', '09:30'],
    [durationSections, 'abc'],
  ]
  for (const [format, pasted, text] of cases) expect(readPasted(format, pasted), pasted).toBe(text)
})

it.each([
  ['2026-12-25', '27.9.', { near: 2026, coming: 2027, past: 2026 }],
  ['2026-12-25', '30.11.', { near: 2026, coming: 2026, past: 2026 }],
  ['2026-12-25', '1.3.', { near: 2027, coming: 2027, past: 2026 }],
  ['2028-01-10', '29.2.', { near: 2028, coming: 2028, past: 2028 }],
])('on %s, the year of "%s" depends on what the date is for', (now, typed, years) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(now) })
  const yearIn = (format: SectionFormat) => Number(readPasted(format, typed)?.slice(6))
  expect({
    near: yearIn(nearDateSections),
    coming: yearIn(comingDateSections),
    past: yearIn(pastDateSections),
  }).toEqual(years)
})

it.each([
  ['date', nearDateSections, '24.12.2026', '9.1. 19.11. 0901 912 1911 9.1.27 090127 19.11.2027 9/1 2027-01-05 31.1.'],
  ['time', timeSections, '10:15', '9 9:30 930 0930 14 14:15 1415 8.30'],
  ['duration', durationSections, '08:30', '8 12 1:30 130 0:45 1,5'],
])('a slip in a typed %s that is taken back with Backspace changes nothing', (_, format, value, texts) => {
  const left = (over: string, keys: string) => {
    let state: SectionState = { text: over, section: 0, isFinished: false }
    for (const key of keys) state = pressKey(format, state, key === 'B' ? 'Backspace' : key) ?? state
    return completed(format, state)
  }
  for (const over of [format.blank, value])
    for (const text of texts.split(' '))
      for (const slip of ['0', '1', '2', '3', '5', '9', '.', '12', '75'])
        for (let at = 0; at <= text.length; at += 1) {
          // The same character again is no slip.
          if (text[at] === slip) continue
          const keys = text.slice(0, at) + slip + 'B'.repeat(slip.length) + text.slice(at)
          expect(left(over, keys), `"${keys}" over "${over}"`).toBe(left(over, text))
        }
})
