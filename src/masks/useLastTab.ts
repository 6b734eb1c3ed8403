import { useEffect, useState } from 'react'
import { useHistoryStack } from '../ui/stack/StackProvider.tsx'
import { useMask } from './mask.tsx'

/** Whoever comes back from a later view finds the tab from which he went there. */
export function useLastTab() {
  const { entity, id } = useMask()
  const { getCurrentViewState, setCurrentViewState } = useHistoryStack()
  const record = `${entity} ${id}`
  const [last] = useState(() => {
    const last = getCurrentViewState<{ record: string; tab?: string }>('tab')
    return last?.record === record ? last.tab : undefined
  })
  const [tab, remember] = useState(last)
  // A new record gets its id while the tab is open.
  useEffect(() => setCurrentViewState('tab', { record, tab }), [setCurrentViewState, record, tab])
  return [last, remember] as const
}
