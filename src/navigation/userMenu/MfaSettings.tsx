import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { CircleCheck, type LucideIcon, Mail, Smartphone } from 'lucide-react'
import { useState } from 'react'
import { logoutAction, useDispatch } from '../../core/actions.ts'
import { notify } from '../../core/notify.ts'
import { useUser } from '../../core/user.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import text from '../../ui/look/text.module.css'
import { Spinner } from '../../ui/waiting/Spinner.tsx'
import { type FactorKind, MfaCodeDialog } from './MfaCodeDialog.tsx'
import css from './MfaSettings.module.css'

type MfaMode = FactorKind | 'NORMAL'

const factors: Record<FactorKind, { title: TextKey; Icon: LucideIcon }> = {
  TOKEN: { title: 'MFA.ACTIVATE_AUTH_APP', Icon: Smartphone },
  MAIL: { title: 'MFA.ACTIVATE_EMAIL', Icon: Mail },
}

/** The settings of the second factor. Every change signs the user out, so that it takes effect. */
export function MfaSettings() {
  const t = useT()
  const user = useUser()
  const { data } = useDataProvider({
    entity: 'user',
    data: { id: null, mfaMode: null },
    filter: [{ id: { $eq: user?.benutzerCode ?? null } }],
  })
  const mode: MfaMode | undefined = data[0]?.mfaMode
  return (
    <div className={css.settings}>
      <h2 className={text.heading4}>{t('MFA.TITLE')}</h2>
      {mode === 'NORMAL' && <Activation />}
      {(mode === 'TOKEN' || mode === 'MAIL') && <ActiveFactor factor={mode} />}
    </div>
  )
}

function Activation() {
  const t = useT()
  const { pending, activate } = useSetMode()
  return (
    <>
      <p>{t('MFA.DESC')}</p>
      <div className={css.factors}>
        {(['TOKEN', 'MAIL'] as const).map((factor) => {
          const { title, Icon } = factors[factor]
          return (
            <button key={factor} type="button" disabled={!!pending} onClick={() => void activate(factor)}>
              {pending === factor ? <Spinner /> : <Icon size={20} aria-hidden />}
              {t(title)}
            </button>
          )
        })}
      </div>
    </>
  )
}

function ActiveFactor({ factor }: { factor: FactorKind }) {
  const t = useT()
  const { pending, activate, deactivate } = useSetMode()
  const other = factor === 'TOKEN' ? 'MAIL' : 'TOKEN'
  const { title, Icon } = factors[other]
  return (
    <>
      <p className={css.active}>
        <CircleCheck size={20} aria-hidden />
        {`${t('MFA.DESC_SUCCESS')}: ${t(factors[factor].title)}`}
      </p>
      <div>
        <BaseActionButton
          icon={<Icon size={20} />}
          title={`${t('MFA.SWITCH_TO')}:\u00a0${t(title)}`}
          disabled={!!pending}
          onClick={() => void activate(other)}
        />
        <BaseActionButton title={t('MFA.DEACTIVATE')} disabled={!!pending} onClick={() => void deactivate()} />
      </div>
    </>
  )
}

interface SetModeAnswer {
  ok: boolean
  errorMessage: string | null
  qrCodeBase64: string | null
  secret: string | null
}

/** Changes the second factor. A new one applies after its first correct code, "none" immediately. */
function useSetMode() {
  const t = useT()
  const client = useApolloClient()
  const dispatch = useDispatch()
  const dialogs = useDialogs()
  const userCode = useUser()?.benutzerCode
  const [pending, setPending] = useState<MfaMode>()

  /** Undefined if the server has refused; the user has then seen a message. */
  const setMode = async (mfaMode: MfaMode) => {
    setPending(mfaMode)
    try {
      const { data } = await client.mutate<{ updateUserMfaMode: SetModeAnswer }>({
        mutation: SET_MODE,
        variables: { input: { mfaMode, userCode } },
      })
      const answer = data?.updateUserMfaMode
      if (answer?.ok) return answer
      notify({ text: answer?.errorMessage || t('MFA.VALIDATION_FAILED'), variant: 'error' })
    } catch {
      // The GraphQL client has already shown a message.
    } finally {
      setPending(undefined)
    }
    return undefined
  }

  return {
    pending,
    activate: async (mfaMode: FactorKind) => {
      const answer = await setMode(mfaMode)
      if (!answer) return
      const { id } = dialogs.open(MfaCodeDialog, {
        mfaMode,
        qrCode: answer.qrCodeBase64,
        secret: answer.secret,
        onClose: (isActive) => {
          dialogs.close(id)
          if (isActive) dispatch(logoutAction())
        },
      })
    },
    deactivate: async () => {
      const isSure = await dialogs.confirm({
        title: t('MFA.DEACTIVATE.TITLE'),
        description: `${t('MFA.DEACTIVATE.DESC')}\n\n${t('MFA.AUTH_APP.STEP_2_INFO')}`,
        confirmLabel: t('MFA.DEACTIVATE'),
        cancelLabel: t('MFA.CANCEL'),
      })
      if (isSure && (await setMode('NORMAL'))) dispatch(logoutAction())
    },
  }
}

const SET_MODE = gql`
  mutation setTokenMfaAuth($input: InputSetMfaMode!) {
    updateUserMfaMode(input: $input) {
      ok
      errorMessage
      qrCodeBase64
      secret
    }
  }
`
