import { DateTime } from 'luxon'
import { useState } from 'react'
import { useDebounced } from '../../lib/useDebounced.ts'
import { useToday } from '../../lib/useToday.ts'

/**
 * The chosen period, initially the current one. `asked` follows after `wait` ms without a change, so that quick steps
 * through several periods cause only one request.
 */
export function useChosenPeriod(current: DateTime, wait = 200) {
  const [chosen, choose] = useState<DateTime>()
  const asked = useDebounced(chosen, wait) ?? current
  return { picker: { value: chosen ?? current, max: current, onChange: choose }, asked }
}

export const useChosenMonth = (wait?: number) => useChosenPeriod(DateTime.fromISO(useToday()).startOf('month'), wait)
