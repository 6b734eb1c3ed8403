import { useEffect, useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { closeNotice } from '../../core/notify.ts'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import css from './LoginPage.module.css'
import { LoginPage } from './LoginPage.tsx'

/** Covers the page when the session ends while the user has unsaved input. */
export function SignInAgain() {
  const t = useT()
  const user = useUser()
  const dialog = useRef<HTMLDialogElement>(null)
  const writing = useRef<Element>(null)
  useLayoutEffect(() => {
    writing.current = document.activeElement
    // A native modal dialog covers all other dialogs of the page and takes the focus from them.
    dialog.current?.showModal()
    dialog.current?.querySelector<HTMLInputElement>('[type=password]')?.focus()
  }, [])
  useEffect(
    () => () => {
      // Removes the messages about requests that failed without a session.
      closeNotice()
      // The user continues where they were typing.
      ;(writing.current as HTMLElement | null)?.focus()
    },
    [],
  )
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
    // Open dialogs hide the page's root element from screen readers.
    document.body,
  )
}
