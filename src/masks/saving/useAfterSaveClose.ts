import { trackEvent } from '../../core/analytics.ts'
import { useStackRouteMatch } from '../../ui/stack/routes.ts'
import { useStackPlace } from '../../ui/stack/StackProvider.tsx'

/** Leaves a form without asking: to the view below, or out of the stack when there is none. */
export function useLeaveForm() {
  const { setObjectionListener, currentStackIndex, goBack, close } = useStackPlace()
  return () => {
    setObjectionListener(null)
    void (currentStackIndex > 0 ? goBack() : close())
  }
}

/** What an overlay route hands to its form as `onAfterSave`. */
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
