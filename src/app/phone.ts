import { Capacitor, registerPlugin } from '@capacitor/core'

type Side = 'top' | 'right' | 'bottom' | 'left'
const setVariable = (side: Side, value: string) =>
  document.documentElement.style.setProperty(`--tnw-safe-area-${side}`, value)

/** Sets CSS variables for the insets of a phone's notch and gesture bar, which fixed bars must not cover. */
export async function fitIntoPhone() {
  for (const side of ['top', 'right', 'bottom', 'left'] as const) setVariable(side, `env(safe-area-inset-${side})`)
  // iOS zooms into small fields on focus. There, this limit prevents only that: users can still zoom.
  if (/iP(hone|ad|od)/.test(navigator.userAgent))
    document.querySelector<HTMLMetaElement>('meta[name=viewport]')!.content += ', maximum-scale=1'
  if (!Capacitor.isNativePlatform()) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide()
  if (Capacitor.getPlatform() !== 'android') return

  // Android's web view reports no insets, so the phone shell provides them.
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
