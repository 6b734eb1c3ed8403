import { ArrowLeft } from 'lucide-react'
import { useState } from 'react'
import { textOf, useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { MfaCodeInput } from '../../ui/fields/MfaCodeInput.tsx'
import text from '../../ui/look/text.module.css'
import css from './LoginPage.module.css'
import type { SecondFactor } from './useSignIn.ts'

interface SecondFactorStepProps extends SecondFactor {
  onSubmit: (code: string) => Promise<void>
  onCancel: () => void
}

const CODE_LENGTH = 6

/** Asks for the code of the second factor, and sends it after the last character. */
export function SecondFactorStep({ mode, refusals, onSubmit, onCancel }: SecondFactorStepProps) {
  const t = useT()
  const [sending, setSending] = useState(false)
  const submit = async (code: string) => {
    if (code.length < CODE_LENGTH) return
    setSending(true)
    await onSubmit(code)
    setSending(false)
  }
  return (
    <>
      <h1>{t('LOGIN.MFA.TITLE')}</h1>
      {refusals > 0 && (
        <p className={css.error} role="alert">
          {t('LOGIN.MFA.REFUSED')}
        </p>
      )}
      <p className={text.second}>{textOf('LOGIN.MFA.DESC', mode)}</p>
      <div className={css.code}>
        <MfaCodeInput
          length={CODE_LENGTH}
          aria-label={t('LOGIN.MFA.TITLE')}
          autoFocus
          disabled={sending}
          onChange={(event) => void submit(event.target.value)}
        />
      </div>
      <BaseActionButton
        className={css.back}
        icon={<ArrowLeft size={20} />}
        title={t('LOGIN.MFA.BACK')}
        onClick={onCancel}
      />
    </>
  )
}
