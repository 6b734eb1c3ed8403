/*
 * Supplies the tree below it with the server version and with the link that reports it, and
 * derives from that version whether to show an update prompt. A version reported through the link
 * lands in state, `useUpdateReason` compares it with this client, and only a newer server leads to
 * a request for the software status. The prompt waits while there is unsaved input. The snackbars
 * sit outside the crash boundary, so they survive a crash of the screens.
 */
import { Capacitor } from '@capacitor/core'
import { type ReactNode, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { createApiVersionLink } from '../../core/apiVersionLink.ts'
import { notify } from '../../core/notify.ts'
import { useUser } from '../../core/user.tsx'
import { ApiVersionContext, ApiVersionLinkContext, compareApiVersion, parseVersion } from '../../core/version.ts'
import { t } from '../../i18n/texts.ts'
import { CrashBoundary } from '../../ui/crash/CrashBoundary.tsx'
import { Snackbars } from '../../ui/layers/Snackbars.tsx'
import { useHasUnsavedInput } from '../../ui/stack/leaving.ts'
import { Loadable, lazyImport } from '../../ui/waiting/lazy.tsx'
import { ErrorReferenceAction } from './ErrorReferenceAction.tsx'
import { fetchSoftwareStatus, isUpdateReminderSnoozed, nextStepOfUpdate } from './softwareStatus.ts'
import type { UpdateReason } from './UpdatePrompt.tsx'

const UpdatePrompt = Loadable(lazyImport(() => import('./UpdatePrompt.tsx'), 'UpdatePrompt'))

/** Blocks the program if the server is too old, and tells the user about newer clients. */
export function VersionGuard({ children }: { children: ReactNode }) {
  const [version, setVersion] = useState('')
  const { reason, dismiss } = useUpdateReason(version)
  const mayInterrupt = !useHasUnsavedInput()
  // Keeps the same object until the version changes, otherwise each render would update all
  // readers of the context.
  const apiVersion = useMemo(() => ({ version }), [version])
  const [apiVersionLink] = useState(() => ({
    link: createApiVersionLink({
      onVersion: (text) => {
        // Runs before the state is set: if parsing throws, the previous version stays.
        parseVersion(text)
        setVersion(text)
      },
    }),
  }))
  return (
    <ApiVersionLinkContext value={apiVersionLink}>
      <ApiVersionContext value={apiVersion}>
        {reason && mayInterrupt && <UpdatePrompt reason={reason} onDismiss={dismiss} />}
        <Snackbars ErrorAction={ErrorReferenceAction} />
        <CrashBoundary>{children}</CrashBoundary>
      </ApiVersionContext>
    </ApiVersionLinkContext>
  )
}

/** Checks each new version of the server once per sign-in. */
function useUpdateReason(version: string): { reason: UpdateReason | null; dismiss: () => void } {
  const user = useUser()
  const isSignedIn = user !== null
  const [update, setUpdate] = useState<UpdateReason | null>(null)
  // Undefined until there is both a user and a version, so nothing is prompted before sign-in.
  const server = isSignedIn && version ? compareApiVersion(version) : undefined
  const isServerNewer = server?.isGreater

  // Reads the latest user without making the effect depend on it. The `!` holds because
  // `isServerNewer` is only set with a user.
  const askServer = useEffectEvent(() => fetchSoftwareStatus(user!))
  useEffect(() => {
    if (!isServerNewer) return
    askServer().then(({ isUpdateAvailable }) => {
      if (!isUpdateAvailable) return
      if (Capacitor.getPlatform() === 'web') {
        const step = nextStepOfUpdate(version)
        if (step === 'offer') setUpdate('web')
        if (step === 'explain') notify({ text: t('APP_UPDATES.APP_UPDATE_AVAILABLE_WEB.NOT_INSTALLED') })
      } else if (!isUpdateReminderSnoozed()) setUpdate('mobile')
    }, console.error)
    // Withdraws the offer when the version changes or the user signs out.
    return () => setUpdate(null)
  }, [isServerNewer, version])

  // A server that is too old wins over an offer, and `dismiss` cannot clear it, as it resets only
  // `update`.
  return { reason: server?.isLower ? 'api' : update, dismiss: () => setUpdate(null) }
}
