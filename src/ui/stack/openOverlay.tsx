import { useCallback } from 'react'
import { useDialogs } from '../layers/dialogs.tsx'
import css from './NavigationOverlay.module.css'
import { NavigationOverlay } from './NavigationOverlay.tsx'
import type { ViewStackItem } from './StackProvider.tsx'

export interface OverlayRequest extends ViewStackItem {
  /**
   * The width of the drawer, for pickers and menus, settings, small forms, the user menu, or the whole screen. By
   * default that of a record's form.
   */
  width?: 'menu' | 'settings' | 'small' | 'profile' | 'screen'
}

/**
 * Opens a view in a drawer over the current screen. Each opening starts from scratch. The view stays mounted while the
 * drawer slides out.
 */
export function useOpenOverlay() {
  const { open, close } = useDialogs()
  return useCallback(
    ({ width, withBreadcrumbs, ...initialView }: OverlayRequest) => {
      const { id } = open(NavigationOverlay, {
        initialView,
        withBreadcrumbs: withBreadcrumbs ?? !!initialView.title,
        className: width && css[width],
        close: () => close(id),
      })
      return { close: () => close(id) }
    },
    [open, close],
  )
}
