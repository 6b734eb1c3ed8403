import { useEffect, useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { closeNotice } from '../../core/notify.ts'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import css from './LoginPage.module.css'
import { LoginPage } from './LoginPage.tsx'

/** Lies over a page whose session has ended while somebody was typing. */
export function SignInAgain() {
  const t = useT()
  const user = useUser()
  const dialog = useRef<HTMLDialogElement>(null)
  useLayoutEffect(() => {
    // The browser's own dialog lies above whatever the page has open, and takes the keyboard from all of it.
    dialog.current?.showModal()
    dialog.current?.querySelector<HTMLInputElement>('[type=password]')?.focus()
  }, [])
  // What could not be sent before can be sent now.
  useEffect(() => () => closeNotice(), [])
  return createPortal(
    <dialog
      ref={dialog}
      className={css.overPage}
      aria-label={t('LOGIN.SESSION_ENDED')}
      onCancel={(event) => event.preventDefault()}
      onKeyDown={(event) => {
        event.stopPropagation()
        if (event.key === 'Escape') event.preventDefault()
      }}
    >
      <LoginPage username={user?.email} hint={t('LOGIN.SESSION_ENDED')} />
    </dialog>,
    // Whatever the page has open hides its own root from screen readers.
    document.body,
  )
}
