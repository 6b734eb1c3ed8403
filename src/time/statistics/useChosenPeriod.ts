import { DateTime } from 'luxon'
import { useState } from 'react'
import { useDebounced } from '../../lib/useDebounced.ts'
import { useToday } from '../../lib/useToday.ts'

/**
 * The period that is shown: the present one, until somebody chooses another. Whoever steps through several waits for the
 * last one only: what is asked for follows when he has stopped for so many milliseconds.
 */
export function useChosenPeriod(current: DateTime, wait = 200) {
  const [chosen, choose] = useState<DateTime>()
  const asked = useDebounced(chosen, wait) ?? current
  return { picker: { value: chosen ?? current, max: current, onChange: choose }, asked }
}

export const useChosenMonth = (wait?: number) => useChosenPeriod(DateTime.fromISO(useToday()).startOf('month'), wait)
