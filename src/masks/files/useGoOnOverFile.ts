import { useLatest } from '../../lib/useLatest.ts'
import { useScreens } from '../../ui/screens/screens.tsx'
import { useOpenOverNewPage, useStackRouteMatch } from '../../ui/stack/routes.ts'
import { useMaskTabContext } from '../frame/MaskTabContext.tsx'
import { useMask } from '../mask.tsx'
import type { FormValues } from '../record/values.ts'

/**
 * For a new record that gets a page of its own: its form goes on over that page, on the same tab. Undefined where there is
 * none, and where the form has no address: what lies below it there may not be left.
 */
export function useGoOnOverFile() {
  const { entity } = useMask()
  // Who looks at another tab during the save stays there.
  const openTab = useLatest(useMaskTabContext().value)
  const { recordPath } = useScreens()
  const open = useOpenOverNewPage()
  const hasAddress = !!useStackRouteMatch()
  if (!hasAddress || !entity || !recordPath(entity, 0)) return undefined
  return ({ id }: FormValues) => open(recordPath(entity, id)!, { entity, id, openTab: openTab.current })
}
