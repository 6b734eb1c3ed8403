import { type FormEvent, useState } from 'react'
import { findText, useT } from '../../i18n/texts.ts'
import styles from './LoginPage.module.css'
import { LoginPicture } from './LoginPicture.tsx'
import { SecondFactorStep } from './SecondFactorStep.tsx'
import { useSignIn } from './useSignIn.ts'

/** The one screen of who is not signed in. `onStart` tells that somebody is about to sign in. */
export function LoginPage({ onStart }: { onStart: () => void }) {
  const { mfaMode, submitCode, leaveCode, ...signIn } = useSignIn()
  const [autodiscovery, setAutodiscovery] = useState(true)

  return (
    <main className={styles.page} onInput={onStart}>
      <div className={styles.sheet}>
        <LoginPicture className={styles.picture} />
        {mfaMode ? (
          <SecondFactorStep mode={mfaMode} onSubmit={submitCode} onCancel={leaveCode} />
        ) : (
          <SignInForm {...signIn} {...{ autodiscovery, setAutodiscovery }} />
        )}
      </div>
    </main>
  )
}

interface SignInFormProps extends Pick<ReturnType<typeof useSignIn>, 'error' | 'loading' | 'submit'> {
  autodiscovery: boolean
  setAutodiscovery: (autodiscovery: boolean) => void
}

function SignInForm({ error, loading, submit, autodiscovery, setAutodiscovery }: SignInFormProps) {
  const t = useT()
  const send = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    const values = Object.fromEntries(new FormData(event.currentTarget)) as Record<string, string>
    void submit({ username: values.username!, password: values.password!, apiUrl: values.apiUrl })
  }
  return (
    <>
      <h1>{t('LOGIN.WELCOME')}</h1>
      {error !== null && (
        <LoginFailedMessage message={findText(`LOGIN.MESSAGE.${error}`) ?? t('LOGIN.WRONG_PASSWORD')} />
      )}
      <form onSubmit={send}>
        <label>
          {t('LOGIN.EMAIL')}
          <input name="username" type="email" autoComplete="username" required autoFocus />
        </label>
        <label>
          {t('LOGIN.PASSWORD')}
          <input name="password" type="password" autoComplete="current-password" required />
        </label>
        {!autodiscovery && (
          <label>
            {t('LOGIN.API_URL')}
            <input name="apiUrl" type="url" required />
          </label>
        )}
        <label>
          <input type="checkbox" checked={autodiscovery} onChange={(event) => setAutodiscovery(event.target.checked)} />
          {t('LOGIN.API_AUTODETECT')}
        </label>
        <button type="submit" disabled={loading}>
          {t('LOGIN.LOGIN')}
        </button>
      </form>
    </>
  )
}

function LoginFailedMessage({ message }: { message: string }) {
  const t = useT()
  return (
    <div className={styles.error} role="alert">
      <h2>{t('LOGIN.LOGIN_FAILED')}</h2>
      {message}
    </div>
  )
}
