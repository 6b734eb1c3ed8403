/*
 * Raises the missing-rights notice for three kinds of records and reads the notices back,
 * expecting the German plural after the colon, in the order of the calls.
 */
import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useNotices } from '../../core/notify.ts'
import { tellMissingRight } from './useMissingRight.ts'

test('names the kind of records that the user may not change', () => {
  for (const entity of ['note', 'appointment', 'salesOpportunities'] as const) tellMissingRight(entity)
  const { result } = renderHook(useNotices)
  expect(result.current.map(({ text }) => text.split(': ')[1])).toEqual(['Notizen', 'Termine', 'Verkaufschancen'])
})
