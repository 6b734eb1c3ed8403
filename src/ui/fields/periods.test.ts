import { renderHook } from '@testing-library/react'
import { DateTime } from 'luxon'
import { expect, it, vi } from 'vitest'
import { NOTHING, useMultiSelection } from '../lists/useMultiSelection.ts'
import { periodTitle } from './PeriodSwitcher.tsx'

it.each([
  ['day', '2026-12-20', '20. Dezember 2026'],
  ['week', '2026-12-16', 'KW 51 | 14. - 20. Dez. 26'],
  ['week', '2026-12-30', 'KW 53 | 28. Dez. 26 - 3. Jan. 27'],
  ['week', '2026-10-01', 'KW 40 | 28. Sept. - 4. Okt. 26'],
  ['month', '2026-12-20', 'Dez. 2026'],
  ['year', '2026-12-20', '2026'],
] as const)('the %s of %s has the title "%s"', (unit, date, title) =>
  expect(periodTitle(DateTime.fromISO(date, { locale: 'de' }), unit, 'KW')).toBe(title),
)

it('a multiple choice of kinds has its own values for "all" and "none"', () => {
  const items = [0, 1, 2, 3].map((id) => ({ id }))
  const onChange = vi.fn()
  const choose = (selectedItem: readonly number[]) =>
    renderHook(() => useMultiSelection({ items, selectedItem, onChange })).result.current
  const changes = [
    () => choose([]).toggle({ id: 1 }, false),
    () => choose([3]).toggle({ id: 3 }, false),
    () => choose(NOTHING).toggle({ id: 2 }, true),
    () => choose(NOTHING).toggleAll(),
    () => choose([0, 1, 2, 3]).toggleAll(),
  ]
  for (const change of changes) change()
  expect(onChange.mock.calls.flat()).toEqual([[0, 2, 3], [-1], [2], [0, 1, 2, 3], [-1]])
})
