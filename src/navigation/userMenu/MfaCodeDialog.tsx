import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { CircleAlert } from 'lucide-react'
import { useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { MfaCodeInput } from '../../ui/fields/MfaCodeInput.tsx'
import { Dialog, DialogContent } from '../../ui/layers/Dialog.tsx'
import text from '../../ui/look/text.module.css'
import css from './MfaCodeDialog.module.css'

/** A code from an app, or one sent by e-mail. */
export type FactorKind = 'TOKEN' | 'MAIL'

interface Props {
  open: boolean
  /** Called with true after a correct code, and with undefined if the user closes the dialog. */
  onClose: (isActive?: true) => void
  mfaMode: FactorKind
  /** For apps only: the QR code (a JPEG in base64), and the same key for typing. */
  qrCode?: string | null
  secret?: string | null
}

const CODE_LENGTH = 6

/** Asks for the first code of a new second factor. */
export function MfaCodeDialog({ open, onClose, mfaMode, qrCode, secret }: Props) {
  const t = useT()
  const check = useCodeCheck(mfaMode)
  const [attempt, setAttempt] = useState(0)
  const [state, setState] = useState<'typing' | 'checking' | 'wrong'>('typing')

  const submit = async (code: string) => {
    if (code.length < CODE_LENGTH) return
    setState('checking')
    const answer = await check(code)
    if (answer === 'right') return onClose(true)
    setState(answer === 'wrong' ? 'wrong' : 'typing')
    setAttempt(attempt + 1)
  }
  const isApp = mfaMode === 'TOKEN'
  return (
    <Dialog
      open={open}
      title={t(isApp ? 'MFA.AUTH_APP.TITLE' : 'MFA.EMAIL.TITLE')}
      onClose={(_, reason) => {
        if (reason !== 'backdropClick') onClose()
      }}
    >
      <DialogContent>
        {/* Excludes the key from session recordings. */}
        <div className={css.steps} data-private>
          {isApp && (
            <>
              <h3 className={text.heading4}>{`${t('MFA.STEP')} 1`}</h3>
              <p>{t('MFA.AUTH_APP.STEP_1_DESC')}</p>
              <img className={css.picture} src={`data:image/jpeg;base64,${qrCode}`} alt={secret ?? ''} />
              <code className={css.secret}>{secret}</code>
              <h3 className={text.heading4}>{`${t('MFA.STEP')} 2`}</h3>
            </>
          )}
          <p>{t(isApp ? 'MFA.AUTH_APP.STEP_2_DESC' : 'MFA.EMAIL.DESC')}</p>
          <MfaCodeInput
            // Clears the field for another attempt.
            key={attempt}
            length={CODE_LENGTH}
            aria-label={t('LOGIN.MFA.TITLE')}
            autoFocus
            disabled={state === 'checking'}
            onChange={(event) => void submit(event.target.value)}
          />
          {state === 'wrong' && (
            <p role="alert" className={css.error}>
              <CircleAlert size={20} aria-hidden />
              {t('MFA.VALIDATION.ERROR.WRONG_CODE')}
            </p>
          )}
          <p className={text.second}>{t('MFA.AUTH_APP.STEP_2_INFO')}</p>
        </div>
      </DialogContent>
    </Dialog>
  )
}

function useCodeCheck(mfaMode: FactorKind) {
  const client = useApolloClient()
  const userCode = useUser()?.benutzerCode
  return async (mfaCode: string) => {
    try {
      const { data } = await client.mutate<{ validateUserMfaMode: { ok: boolean } }>({
        mutation: VALIDATE,
        variables: { input: { mfaCode, mfaMode, userCode } },
      })
      return data?.validateUserMfaMode.ok ? 'right' : 'wrong'
    } catch {
      // The GraphQL client has shown a message. The user can try again.
      return 'unknown'
    }
  }
}

const VALIDATE = gql`
  mutation validateMfaAuth($input: InputValidateSetMfaMode!) {
    validateUserMfaMode(input: $input) {
      ok
      errorMessage
      errorCode
    }
  }
`
