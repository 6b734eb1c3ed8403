import { createContext, type ReactNode, useMemo, useState } from 'react'
import { useSearchParams } from 'react-router'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { EntityType } from '../../model/index.ts'

/** Whether the current form uses the whole width of the window. */
export const MaskFullscreenContext = createContext<{ fullscreen: boolean; setFullscreen: (on: boolean) => void }>({
  fullscreen: false,
  setFullscreen: () => {},
})

/** Stores the user's choice for each entity. "?fullscreen=true" or "=false" in the address overrides it. */
export function MaskFullscreenProvider({ entityType, children }: { entityType?: EntityType; children: ReactNode }) {
  const [parameters] = useSearchParams()
  const { value: setting, set } = useSetting(SettingsCatalogue.mask({ entityType: entityType ?? 'customer' }))
  const asked = parameters.get('fullscreen')
  const fullscreen = asked === 'true' || (asked !== 'false' && !!entityType && !!setting.fullscreen)
  const value = useMemo(
    () => ({
      fullscreen,
      setFullscreen: (on: boolean) => {
        if (entityType) void set({ ...setting, fullscreen: on })
      },
    }),
    [fullscreen, entityType, setting, set],
  )
  return <MaskFullscreenContext value={value}>{children}</MaskFullscreenContext>
}

/** For drawers that reset the choice when they close. */
export function LocalFullscreen({ children }: { children: ReactNode }) {
  const [fullscreen, setFullscreen] = useState(false)
  const value = useMemo(() => ({ fullscreen, setFullscreen }), [fullscreen])
  return <MaskFullscreenContext value={value}>{children}</MaskFullscreenContext>
}
