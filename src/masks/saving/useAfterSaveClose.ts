import { trackEvent } from '../../core/analytics.ts'
import { useStackRouteMatch } from '../../ui/stack/routes.ts'
import { useStackPlace } from '../../ui/stack/StackProvider.tsx'

/** Leaves a form without asking, to the previous view or, if there is none, out of the stack. */
export function useLeaveForm() {
  const { setObjectionListener, currentStackIndex, goBack, close } = useStackPlace()
  return () => {
    setObjectionListener(null)
    void (currentStackIndex > 0 ? goBack() : close())
  }
}

/** The `onAfterSave` function for forms that an address opens in a drawer. */
export function useAfterSaveClose(analyticsEntryPoint: string) {
  const { subEntityType: name, entityType } = useStackRouteMatch()?.params ?? {}
  const leave = useLeaveForm()
  return () => {
    trackEvent('SaveElement', {
      name,
      entryPoint: analyticsEntryPoint === 'fileDetailPage' ? entityType : analyticsEntryPoint,
    })
    leave()
  }
}
