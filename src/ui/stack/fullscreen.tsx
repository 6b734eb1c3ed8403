import { createContext, type ReactNode, useMemo, useState } from 'react'

/** Whether the form being shown takes the whole width of the window. */
export const MaskFullscreenContext = createContext<{ fullscreen: boolean; setFullscreen: (on: boolean) => void }>({
  fullscreen: false,
  setFullscreen: () => {},
})

/** For a drawer that forgets it when it closes. */
export function LocalFullscreen({ children }: { children: ReactNode }) {
  const [fullscreen, setFullscreen] = useState(false)
  const value = useMemo(() => ({ fullscreen, setFullscreen }), [fullscreen])
  return <MaskFullscreenContext value={value}>{children}</MaskFullscreenContext>
}
