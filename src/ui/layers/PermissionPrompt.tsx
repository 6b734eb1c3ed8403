import type { ComponentType } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import {
  PermissionCameraIcon,
  PermissionClipboardIcon,
  PermissionLocationIcon,
  PermissionMicrophoneIcon,
  PermissionNotificationsIcon,
} from '../look/icons.tsx'
import text from '../look/text.module.css'
import { AlertSheet, BottomSheet, type BottomSheetProps } from './BottomSheet.tsx'
import css from './PermissionPrompt.module.css'

const kinds = {
  location: [PermissionLocationIcon, 'ALERTS.LOCATION', 'ALERTS.LOCATION_GIVE_PERMISSION'],
  camera: [PermissionCameraIcon, 'ALERTS.CAMERA', 'ALERTS.CAMERA_GIVE_PERMISSION'],
  microphone: [PermissionMicrophoneIcon, 'ALERTS.MICROPHONE', 'ALERTS.MICROPHONE_GIVE_PERMISSION'],
  notifications: [PermissionNotificationsIcon, 'ALERTS.NOTIFICATIONS', 'ALERTS.NOTIFICATIONS_GIVE_PERMISSION'],
  clipboardCustomer: [PermissionClipboardIcon, 'ALERTS.CLIPBOARD', 'ALERTS.CLIPBOARD_CUSTOMER_GIVE_PERMISSON'],
  clipboardSupplier: [PermissionClipboardIcon, 'ALERTS.CLIPBOARD', 'ALERTS.CLIPBOARD_SUPPLIER_GIVE_PERMISSON'],
} as const satisfies Record<string, readonly [ComponentType, title: TextKey, caption: TextKey]>
type PermissionKind = keyof typeof kinds

/** NONE: the sheet stays closed. */
export type PermissionPromptState = 'NONE' | 'PROMPT' | 'DENIED' | 'FAILED' | 'RESOURCE_UNAUTHORIZED'

const headers: Partial<Record<PermissionPromptState, TextKey>> = {
  PROMPT: 'ALERTS.PERMISSION_REQUIRED',
  DENIED: 'ALERTS.PERMISSION_REQUIRED',
  FAILED: 'ALERTS.PERMISSION_READ_FAILED',
}

interface Props extends Omit<BottomSheetProps, 'header' | 'body' | 'footer'> {
  type: PermissionKind
  state?: PermissionPromptState
  accept?: () => void
  cancel: () => void
}

/** Explains what the application wants to use before the browser asks for permission. The caller controls the state. */
export function PermissionPrompt({ type, state = 'PROMPT', accept, cancel, ...sheet }: Props) {
  const t = useT()
  if (state === 'RESOURCE_UNAUTHORIZED') {
    const who = type === 'clipboardCustomer' ? 'CUSTOMER' : 'SUPPLIER'
    return (
      <AlertSheet
        {...sheet}
        header={t('ALERTS.PERMISSION_READ_FAILED')}
        body={t(`ALERTS.NOT_AUTHORIZED_TO_CREATE_${who}`)}
        cancel={cancel}
      />
    )
  }
  const header = headers[state]
  return (
    <BottomSheet
      {...sheet}
      header={header && t(header)}
      body={
        <>
          {state !== 'PROMPT' && <p className={css.denied}>{t('ALERTS.PERMISSION_DENIED')}</p>}
          <Kind type={type} />
        </>
      }
      footer={
        <div className={css.buttons}>
          {state === 'PROMPT' ? (
            <>
              <BaseActionButton color="error" title={t('ALERTS.REJECT')} onClick={cancel} />
              <BaseActionButton title={t('ALERTS.GRANT')} onClick={accept} />
            </>
          ) : (
            <BaseActionButton title={t(state === 'DENIED' ? 'ALERTS.UNDERSTOOD' : 'ALERTS.OK')} onClick={cancel} />
          )}
        </div>
      }
    />
  )
}

function Kind({ type }: { type: PermissionKind }) {
  const t = useT()
  const [Icon, title, caption] = kinds[type]
  return (
    <div className={css.kind}>
      <Icon aria-hidden />
      <div>
        <p>{t(title)}</p>
        <p className={text.muted}>{t(caption)}</p>
      </div>
    </div>
  )
}
