/*
 * Shows one of three update dialogs, picked by `reason` from a table of ids, icons and text keys.
 * The dialog holds no open state: it is open as long as it is mounted, so the parent decides when
 * it goes. Just the mobile variant calls `onDismiss`, after storing the snooze. The sign-out
 * button relies on `VersionGuard` dropping the 'api' reason once there is no user, and the web
 * button leaves the page by a reload.
 */
import { registerPlugin } from '@capacitor/core'
import { CloudDownload, RefreshCw } from 'lucide-react'
import type { ReactNode } from 'react'
import { logoutAction, useDispatch } from '../../core/actions.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import button from '../../ui/buttons/button.module.css'
import { Modal } from '../../ui/layers/Modal.tsx'
import text from '../../ui/look/text.module.css'
import { snoozeUpdateReminder } from './softwareStatus.ts'
import css from './UpdatePrompt.module.css'

/** An outdated server, a newer web version, or a newer app. */
export type UpdateReason = 'api' | 'web' | 'mobile'

interface Prompt {
  id: string
  icon: ReactNode
  /**
   * Text keys rather than texts, because the table is built when the module loads, while `t` comes
   * from a hook at render time.
   */
  title: TextKey
  description: TextKey
}

/**
 * The `Record` type makes the compiler demand an entry for each new reason. The icons are created
 * while the module loads, so `ApiUpdateIcon` has to stay a hoisted function declaration: as a
 * `const` further down it would not be initialized yet.
 */
const prompts: Record<UpdateReason, Prompt> = {
  api: {
    id: 'api-update-required-modal',
    icon: <ApiUpdateIcon />,
    title: 'APP_UPDATES.API_UPDATE_REQUIRED.TITLE',
    description: 'APP_UPDATES.API_UPDATE_REQUIRED.DESCRIPTION',
  },
  web: {
    id: 'api-update-available-web-modal',
    icon: <RefreshCw size={70} strokeWidth={1} />,
    title: 'APP_UPDATES.APP_UPDATE_AVAILABLE_WEB.TITLE',
    description: 'APP_UPDATES.APP_UPDATE_AVAILABLE_WEB.DESCRIPTION',
  },
  mobile: {
    id: 'api-update-available-mobile-modal',
    icon: <CloudDownload size={70} strokeWidth={1} />,
    title: 'APP_UPDATES.APP_UPDATE_AVAILABLE_MOBILE.TITLE',
    description: 'APP_UPDATES.APP_UPDATE_AVAILABLE_MOBILE.DESCRIPTION',
  },
}

/** A plugin of the phone shell. */
const AppUpdate = registerPlugin<{ openAppStore: () => Promise<void> }>('AppUpdate')

/** Covers the page until the user chooses one of the buttons. */
export function UpdatePrompt({ reason, onDismiss }: { reason: UpdateReason; onDismiss: () => void }) {
  const t = useT()
  const dispatch = useDispatch()
  const { id, icon, title, description } = prompts[reason]
  // Stores the snooze before closing, so that the next check already finds it. Opening the store
  // does neither, and the prompt stays.
  const snooze = () => {
    snoozeUpdateReminder()
    onDismiss()
  }
  return (
    <Modal open className={css.modal} slotProps={{ backdrop: { transitionDuration: 500 } }}>
      <div
        className={css.prompt}
        role="alertdialog"
        aria-modal
        aria-labelledby={`${id}-title`}
        aria-describedby={`${id}-description`}
      >
        {icon}
        <h2 id={`${id}-title`} className={text.heading4}>
          {t(title)}
        </h2>
        <p id={`${id}-description`}>{t(description)}</p>
        {reason === 'api' && <Button title={t('USER.SIGN_OUT')} onClick={() => dispatch(logoutAction())} />}
        {reason === 'web' && (
          <Button
            isFocused
            title={t('APP_UPDATES.APP_UPDATE_AVAILABLE_WEB.BUTTONS.CONFIRM')}
            onClick={() => window.location.reload()}
          />
        )}
        {reason === 'mobile' && (
          <>
            <Button title={t('APP_UPDATES.APP_UPDATE_AVAILABLE_MOBILE.BUTTONS.DISMISS')} onClick={snooze} />
            <Button
              title={t('APP_UPDATES.APP_UPDATE_AVAILABLE_MOBILE.BUTTONS.CONFIRM')}
              onClick={() => void AppUpdate.openAppStore()}
            />
          </>
        )}
      </div>
    </Modal>
  )
}

/**
 * Only the web prompt sets `isFocused`, so there Enter reloads at once.
 */
const Button = ({ title, isFocused, onClick }: { title: string; isFocused?: boolean; onClick: () => void }) => (
  <button type="button" className={button.primary} autoFocus={isFocused} onClick={onClick}>
    {title}
  </button>
)

/** Three stacked servers. */
function ApiUpdateIcon() {
  // Each server is 20 high: the last one spans 49 to 69, and half of the stroke width of 2 fills
  // the height of 70. The `h.01` strokes are almost without length, so their round caps draw dots.
  return (
    <svg
      width="72"
      height="70"
      viewBox="0 0 72 70"
      fill="none"
      stroke="currentColor"
      strokeWidth="2"
      aria-hidden="true"
    >
      {[1, 25, 49].map((y) => (
        <g key={y}>
          <rect x="1" y={y} width="70" height="20" rx="4" />
          <path d={`M12 ${y + 10}h.01M22 ${y + 10}h.01M44 ${y + 10}h16`} strokeWidth="4" strokeLinecap="round" />
        </g>
      ))}
    </svg>
  )
}
