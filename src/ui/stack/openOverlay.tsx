import { useCallback } from 'react'
import { useDialogs } from '../layers/dialogs.tsx'
import css from './NavigationOverlay.module.css'
import { NavigationOverlay } from './NavigationOverlay.tsx'
import type { ViewStackItem } from './StackProvider.tsx'

export interface OverlayRequest extends ViewStackItem {
  /** Pickers and menus, settings, small forms, the whole screen; else the width of a record's form. */
  width?: 'menu' | 'settings' | 'small' | 'profile' | 'screen'
}

/** Opens a view in a drawer over whatever is on screen. Each opening starts afresh; the view stays while it slides out. */
export function useOpenOverlay() {
  const { open, close } = useDialogs()
  return useCallback(
    ({ width, withBreadcrumbs, ...initialView }: OverlayRequest) => {
      const { id } = open(NavigationOverlay, {
        initialView,
        withBreadcrumbs: withBreadcrumbs ?? !!initialView.title,
        classes: { wrapper: width && css[width] },
        close: () => close(id),
      })
      return { close: () => close(id) }
    },
    [open, close],
  )
}
