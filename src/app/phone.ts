import { Capacitor, registerPlugin } from '@capacitor/core'

type Side = 'top' | 'right' | 'bottom' | 'left'
const setVariable = (side: Side, value: string) =>
  document.documentElement.style.setProperty(`--tnw-safe-area-${side}`, value)

/** Tells the style sheets where a phone's notch and gesture bar are: fixed bars stand inside these lines. */
export async function fitIntoPhone() {
  for (const side of ['top', 'right', 'bottom', 'left'] as const) setVariable(side, `env(safe-area-inset-${side})`)
  if (!Capacitor.isNativePlatform()) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide()
  if (Capacitor.getPlatform() !== 'android') return

  // Android's web view does not know its insets; the shell does.
  const { SafeArea } = await import('capacitor-plugin-safe-area')
  const device = await registerPlugin<{ getInfo: () => Promise<{ androidSDKVersion?: number }> }>('Device').getInfo()
  const isBelowGestureBar = (device.androidSDKVersion ?? 0) >= 33
  const apply = ({ insets }: { insets: Record<Side, number> }) => {
    setVariable('top', `${insets.top}px`)
    setVariable('bottom', isBelowGestureBar ? `${insets.bottom}px` : '0px')
  }
  apply(await SafeArea.getSafeAreaInsets())
  await SafeArea.removeAllListeners()
  await SafeArea.addListener('safeAreaChanged', apply)
}
