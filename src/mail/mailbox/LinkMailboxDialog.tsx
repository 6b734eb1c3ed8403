import { UserRound } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useHttpClient } from '../../core/userHttp.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { useT } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { GuardedClose } from '../../masks/saving/GuardedClose.tsx'
import { useUnsavedChangesGuard } from '../../masks/saving/useUnsavedChangesGuard.tsx'
import { FixedDataPicker } from '../../pickers/FixedDataPicker.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { NumberInput } from '../../ui/fields/NumberInput.tsx'
import { PickerTargetButton } from '../../ui/fields/PickerTargetButton.tsx'
import { Dialog, DialogActions, DialogContent } from '../../ui/layers/Dialog.tsx'
import text from '../../ui/look/text.module.css'
import css from './LinkMailboxDialog.module.css'
import {
  emptyForm,
  type LinkMailboxForm,
  linkMailbox,
  type MailboxEncryption,
  type MailboxLinkType,
  mailboxEncryptions,
  mailboxLinkTypes,
  textOfRefusal,
} from './linkMailbox.ts'

interface Props {
  open: boolean
  onClose: () => void
}

/** Links a mailbox to the user's account, to file its mails and send new ones from it. */
export function LinkMailboxDialog({ open, onClose }: Props) {
  const t = useT()
  return (
    <GuardedClose onClose={onClose}>
      {(close) => (
        <Dialog open={open} title={t('ASSIGN_INCOMING_EMAILS.LINK_MAILBOX')} onClose={close} paperClass={css.paper}>
          {/* Mounted at each opening, so that the old password is removed. */}
          {open && <LinkForm onClose={onClose} />}
        </Dialog>
      )}
    </GuardedClose>
  )
}

function LinkForm({ onClose }: Pick<Props, 'onClose'>) {
  const t = useT()
  const client = useHttpClient()
  const { baseUrl } = useUser()!
  const { change: changeRecords } = useEntityEventsContext()
  const [form, setForm] = useState(emptyForm)
  const [isTried, setTried] = useState(false)
  const [isSending, setSending] = useState(false)
  const [refusal, setRefusal] = useState<ReturnType<typeof textOfRefusal>>()
  /** The address of the sign-in page, if the browser has blocked the window. */
  const [signIn, setSignIn] = useState<string>()
  const change = (changes: Partial<LinkMailboxForm>) => setForm((old) => ({ ...old, ...changes }))
  useUnsavedChangesGuard(!isEqual(form, emptyForm))
  const isManual = form.type === 'manual'

  const required = (isManual ? ['email', 'password', 'smtpHost', 'imapHost'] : ['email']) as (keyof LinkMailboxForm)[]
  const submit = async (event: FormEvent) => {
    event.preventDefault()
    setTried(true)
    setRefusal(undefined)
    if (required.some((name) => !form[name])) return
    setSending(true)
    try {
      const address = await changeRecords(linkMailbox(client, baseUrl, form), () => ({
        type: 'upsert',
        entity: 'mailbox',
      }))
      if (!address || window.open(address, WINDOW)) onClose()
      else setSignIn(address)
    } catch (error) {
      setRefusal(textOfRefusal(error, form.type))
    }
    setSending(false)
  }

  const input = (name: 'email' | 'password' | 'smtpHost' | 'imapHost', label: string, type = 'text') => (
    <LabeledInput
      required
      type={type}
      autoComplete="off"
      label={label}
      value={form[name]}
      error={isTried && !form[name] ? t('ERROR.FIELD_REQUIRED') : undefined}
      onChange={({ target }) => change({ [name]: target.value })}
    />
  )
  const server = (kind: 'smtp' | 'imap') => (
    <div className={css.server}>
      {input(`${kind}Host`, t(`LINK_MAILBOX.INPUTS.${kind === 'smtp' ? 'SMTP' : 'IMAP'}`))}
      <NumberInput
        label={t('LINK_MAILBOX.INPUTS.PORT')}
        maximumFractionDigits={0}
        restingText={form[`${kind}Port`] === null ? undefined : String(form[`${kind}Port`])}
        value={form[`${kind}Port`]}
        onChange={(port) => change({ [`${kind}Port`]: port })}
      />
      <EncryptionField
        value={form[`${kind}Security`]}
        onChange={(security) => change({ [`${kind}Security`]: security })}
      />
    </div>
  )
  return (
    <form noValidate onSubmit={(event) => void submit(event)}>
      <DialogContent>
        <div className={css.fields} data-private>
          {refusal && (
            <p role="alert" className={`${text.caption} ${text.error}`}>
              {t(refusal)}
            </p>
          )}
          {mailboxLinkTypes.length > 1 && <TypeField value={form.type} onChange={(type) => change({ type })} />}
          {input('email', t('INPUTS.EMAIL_ADDRESS'), 'email')}
          {isManual && input('password', t('LINK_MAILBOX.INPUTS.PASSWORD'), 'password')}
          {isManual && server('smtp')}
          {isManual && server('imap')}
        </div>
      </DialogContent>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.CLOSE')} disabled={isSending} onClick={onClose} />
        {signIn ? (
          <a className={css.signIn} href={signIn} target={WINDOW} onClick={onClose}>
            {t('LINK_MAILBOX.SIGN_IN')}
          </a>
        ) : (
          <BaseActionButton type="submit" title={t('LINK_MAILBOX.LINK')} disabled={isSending} />
        )}
      </DialogActions>
    </form>
  )
}

/** The name of the sign-in window, so that another attempt reuses it. */
const WINDOW = '__blank'

function TypeField({ value, onChange }: { value: MailboxLinkType; onChange: (type: MailboxLinkType) => void }) {
  const t = useT()
  const names = { microsoft: t('LINK_MAILBOX.MICROSOFT_ACCOUNT'), manual: t('LINK_MAILBOX.INPUTS.SMTP') }
  const row = (type: MailboxLinkType) => (
    <span className={css.type}>
      {type === 'microsoft' ? <MicrosoftLogo /> : <UserRound size={20} aria-hidden />}
      {names[type]}
    </span>
  )
  return (
    <PickerPopover
      picker={
        <FixedDataPicker
          clearable={false}
          value={{ id: value }}
          dataSet={mailboxLinkTypes.map((id) => ({ id, name: names[id] }))}
          renderItemContent={({ id }) => row(id)}
          onChange={({ id }) => onChange(id)}
        />
      }
    >
      <PickerTargetButton label={t('COMMON.POST_OFFICE_BOX')} value={row(value)} />
    </PickerPopover>
  )
}

function EncryptionField({
  value,
  onChange,
}: {
  value: MailboxEncryption | null
  onChange: (encryption: MailboxEncryption | null) => void
}) {
  const t = useT()
  const nameOf = (encryption: MailboxEncryption) => t(`LINK_MAILBOX.MAILBOX_ENCRYPTION.${encryption}`)
  return (
    <PickerPopover
      width="12rem"
      picker={
        <FixedDataPicker
          value={value && { id: value }}
          dataSet={mailboxEncryptions.map((id) => ({ id, name: nameOf(id) }))}
          onChange={(chosen) => onChange(chosen?.id ?? null)}
        />
      }
    >
      <PickerTargetButton label={t('LINK_MAILBOX.INPUTS.ENCRYPTION')} value={value && nameOf(value)} />
    </PickerPopover>
  )
}

const MicrosoftLogo = () => (
  <svg width="20" height="20" viewBox="0 0 21 21" aria-hidden="true">
    <path fill="#fff" d="M0 0h21v21H0z" />
    <path fill="#F24E1F" d="M1 1h9v9H1z" />
    <path fill="#7FBA00" d="M11 1h9v9h-9z" />
    <path fill="#00A4EF" d="M1 11h9v9H1z" />
    <path fill="#FFB900" d="M11 11h9v9h-9z" />
  </svg>
)
