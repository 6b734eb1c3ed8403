import { type FormEvent, useState } from 'react'
import { textOf, useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import button from '../../ui/buttons/button.module.css'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import text from '../../ui/look/text.module.css'
import { Spinner } from '../../ui/waiting/Spinner.tsx'
import css from './LoginPage.module.css'
import { LoginPicture } from './LoginPicture.tsx'
import { SecondFactorStep } from './SecondFactorStep.tsx'
import { useSignIn } from './useSignIn.ts'

interface LoginPageProps {
  /** The preset user name. */
  username?: string
  hint?: string
  /** Called when the user starts typing. */
  onStart?: () => void
}

export function LoginPage({ username, hint, onStart }: LoginPageProps) {
  const { unsavedInput, secondFactor, submitCode, leaveCode, ...signIn } = useSignIn()
  const [autodiscovery, setAutodiscovery] = useState(true)

  return (
    <main className={css.page} onInput={onStart}>
      <div className={css.sheet}>
        <LoginPicture className={css.picture} />
        {unsavedInput ? (
          <UnsavedInputStep {...unsavedInput} />
        ) : secondFactor ? (
          // The key clears the field after a refused code.
          <SecondFactorStep key={secondFactor.refusals} {...secondFactor} onSubmit={submitCode} onCancel={leaveCode} />
        ) : (
          <SignInForm {...signIn} {...{ username, hint, autodiscovery, setAutodiscovery }} />
        )}
      </div>
    </main>
  )
}

/** Asks like a dialog, which would be covered when the sign-in page itself covers a page. */
function UnsavedInputStep({ discard, keep }: { discard: () => void; keep: () => void }) {
  const t = useT()
  return (
    <>
      <h1>{t('ALERTS.UNSAVED_CHANGES_TITLE')}</h1>
      <p role="alert">{t('ALERTS.UNSAVED_CHANGES_LOST')}</p>
      <div className={css.answers}>
        <BaseActionButton title={t('LOGIN.LOGIN')} onClick={discard} />
        <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={keep} autoFocus />
      </div>
    </>
  )
}

interface SignInFormProps
  extends Pick<ReturnType<typeof useSignIn>, 'error' | 'loading' | 'submit'>,
    Pick<LoginPageProps, 'username' | 'hint'> {
  autodiscovery: boolean
  setAutodiscovery: (autodiscovery: boolean) => void
}

function SignInForm({ username, hint, error, loading, submit, autodiscovery, setAutodiscovery }: SignInFormProps) {
  const t = useT()
  const send = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault()
    if (loading) return
    const values = Object.fromEntries(new FormData(event.currentTarget)) as Record<string, string>
    void submit({ username: values.username!, password: values.password!, apiUrl: values.apiUrl })
  }
  return (
    <>
      <h1>{t('LOGIN.WELCOME')}</h1>
      {hint && <p className={css.hint}>{hint}</p>}
      {error !== null && <LoginFailedMessage message={textOf('LOGIN.MESSAGE', error) ?? t('LOGIN.WRONG_PASSWORD')} />}
      <form onSubmit={send}>
        <LabeledInput
          name="username"
          type="email"
          label={t('LOGIN.EMAIL')}
          autoComplete="username"
          defaultValue={username}
          required
          inputProps={REQUIRED}
          autoFocus
        />
        <LabeledInput
          name="password"
          type="password"
          label={t('LOGIN.PASSWORD')}
          autoComplete="current-password"
          required
          inputProps={REQUIRED}
        />
        {!autodiscovery && <ApiUrlInput />}
        <LabeledCheckbox
          label={t('LOGIN.API_AUTODETECT')}
          horizontalPadding={false}
          checked={autodiscovery}
          onChange={(event) => setAutodiscovery(event.target.checked)}
        />
        <button type="submit" className={button.primary} aria-busy={loading} aria-label={t('LOGIN.LOGIN')}>
          {loading ? <Spinner /> : t('LOGIN.LOGIN')}
        </button>
      </form>
    </>
  )
}

/** The native attribute lets the browser report empty fields without a request. */
const REQUIRED = { required: true }

function ApiUrlInput() {
  const t = useT()
  const [value, setValue] = useState('')
  return (
    <LabeledInput
      name="apiUrl"
      type="url"
      label={t('LOGIN.API_URL')}
      required
      inputProps={REQUIRED}
      value={value}
      onChange={(event) => setValue(event.target.value)}
      onClear={() => setValue('')}
    />
  )
}

function LoginFailedMessage({ message }: { message: string }) {
  const t = useT()
  return (
    <div className={css.error} role="alert">
      <h2 className={text.heading4}>{t('LOGIN.LOGIN_FAILED')}</h2>
      {message}
    </div>
  )
}
