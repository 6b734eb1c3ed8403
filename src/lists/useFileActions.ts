import { Capacitor } from '@capacitor/core'
import { useMemo } from 'react'
import { useTenant, useTenantNavigate, withTenantPath } from '../core/tenant.tsx'
import { useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import type { CustomAction, RecordId } from '../tables/view/types.ts'
import { OpenInNewIcon } from '../ui/icons.tsx'
import { useScreens } from '../ui/screens.tsx'

/** Shows a customer, a supplier or a project beside the list: in a tab of its own, in the phone's app in place of the list. */
export function useFileActions({ entity }: { entity: EntityType }): CustomAction[] {
  const t = useT()
  const { recordPath } = useScreens()
  const { activeTenant } = useTenant()
  const navigate = useTenantNavigate()
  return useMemo(() => {
    const open = (id: RecordId) => {
      const path = recordPath(entity, id)
      if (!path) return
      if (Capacitor.isNativePlatform()) navigate(path)
      else window.open(withTenantPath(path, activeTenant), '_blank', 'noopener')
    }
    const title = t('MASK.OPEN_IN_NEW_TAB')
    return [{ actionKey: 'open', IconComponent: OpenInNewIcon, title, mode: 'Edit', handler: open }]
  }, [t, recordPath, entity, activeTenant, navigate])
}
