import { useCallback, useState } from 'react'
import { NEW_RECORD_ID } from '../../ui/screens/openMask.tsx'
import { useStackPlace } from '../../ui/stack/StackProvider.tsx'
import { useMask } from '../mask.tsx'

interface LastTab {
  record: string
  tab: string
}

/** The tab that the user chose last, either while the record was loading or before they opened a later view. */
export function useLastTab() {
  const { entity, id = NEW_RECORD_ID } = useMask()
  const { getCurrentViewState, setCurrentViewState } = useStackPlace()
  const record = `${entity} ${id}`
  const [last] = useState(() => {
    const last = getCurrentViewState<LastTab>('tab')
    // A new record receives its id while the tab is open.
    return last?.record === record || last?.record === `${entity} ${NEW_RECORD_ID}` ? last.tab : undefined
  })
  const remember = useCallback(
    (tab: string) => setCurrentViewState<LastTab>('tab', { record, tab }),
    [setCurrentViewState, record],
  )
  return [last, remember] as const
}
