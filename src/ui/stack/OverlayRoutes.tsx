import { useEffect, useEffectEvent, useMemo, useState } from 'react'
import { useTenantLocation, useTenantNavigate } from '../../core/tenant.tsx'
import type { EntityType } from '../../model/index.ts'
import { stepBack } from '../layers/layers.tsx'
import { MaskFullscreenProvider } from './fullscreen.tsx'
import { maskWidths, NavigationOverlayPanel } from './NavigationOverlayPanel.tsx'
import { matchAddress, useCanGoBack } from './routes.ts'
import { StackProvider, type ViewStackItem } from './StackProvider.tsx'

/** Must be a constant, so that its stack stays when only the parameters of the address change. */
export interface OverlayRoute extends ViewStackItem {
  route: string
}

interface Props {
  /** The last matching route opens. */
  routes: OverlayRoute[]
  onOverlayStateChanged?: (open: boolean) => void
}

/** Drawers that the address opens: "/customers/7/details/contact/12" lies over "/customers/7". */
export function OverlayRoutes({ routes, onOverlayStateChanged }: Props) {
  const { pathname, key } = useTenantLocation()
  const navigate = useTenantNavigate()
  const canGoBack = useCanGoBack()

  const matched = routes.findLast(({ route }) => matchAddress(route, pathname))
  /** The visit whose drawer has closed. Opening the same address again is another visit. */
  const [closedKey, setClosedKey] = useState<string>()
  const open = !!matched && closedKey !== key
  const [entity, setEntity] = useState<string>()
  // A new object resets the stack, even while the last view is still sliding out.
  const opened = useMemo(() => (open ? { ...matched } : undefined), [open, matched])
  // While the drawer slides out, it keeps its last view and width.
  const [last, setLast] = useState(opened)
  if (opened && opened !== last) setLast(opened)
  const shown = opened ?? last
  const matchedEntity = open ? matchAddress(matched.route, pathname)?.params.subEntityType : entity
  if (matchedEntity !== entity) setEntity(matchedEntity)
  if (closedKey !== undefined && closedKey !== key) setClosedKey(undefined)

  const tell = useEffectEvent((isOpen: boolean) => onOverlayStateChanged?.(isOpen))
  useEffect(() => tell(open), [open])

  const leave = () => {
    setClosedKey(key)
    const parent = pathname.slice(0, Math.max(0, pathname.lastIndexOf('/details/')))
    if (!matched || !parent) return
    if (canGoBack) stepBack()
    else navigate(parent, { replace: true })
  }
  return (
    <StackProvider initialView={shown} onClose={leave}>
      <MaskFullscreenProvider entityType={entity as EntityType | undefined}>
        {shown && (
          <NavigationOverlayPanel
            open={open}
            withBreadcrumbs={shown.withBreadcrumbs}
            decorator={shown.decorator}
            className={entity && maskWidths[entity]}
            onExited={() => setLast(undefined)}
          />
        )}
      </MaskFullscreenProvider>
    </StackProvider>
  )
}
