import { useLatest } from '../../lib/useLatest.ts'
import { useScreens } from '../../ui/screens/screens.tsx'
import { useOpenOverNewPage, useStackRouteMatch } from '../../ui/stack/routes.ts'
import { useMaskTabContext } from '../frame/MaskTabContext.tsx'
import { useMask } from '../mask.tsx'
import type { FormValues } from '../record/values.ts'

/**
 * Returns a function that continues the form of a new record over the record's page, on the same tab. Undefined if the
 * record has no page, or if the form has no address: then the page below must stay open.
 */
export function useGoOnOverFile() {
  const { entity } = useMask()
  // Read after the save, because the user may have changed the tab in the meantime.
  const openTab = useLatest(useMaskTabContext().value)
  const { recordPath } = useScreens()
  const open = useOpenOverNewPage()
  const hasAddress = !!useStackRouteMatch()
  if (!hasAddress || !entity || !recordPath(entity, 0)) return undefined
  return ({ id }: FormValues) => open(recordPath(entity, id)!, { entity, id, openTab: openTab.current })
}
