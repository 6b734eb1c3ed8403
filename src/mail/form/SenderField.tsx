import { Plus } from 'lucide-react'
import { use } from 'react'
import { useWatch } from 'react-hook-form'
import { useUser } from '../../core/user.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import type { PickerProps } from '../../pickers/FixedDataPicker.tsx'
import { PickerFooterBar, PickerFooterButton } from '../../pickers/PickerFooterBar.tsx'
import { ClosePickerContext } from '../../pickers/PickerPopover.tsx'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import text from '../../ui/look/text.module.css'
import { LinkMailboxDialog } from '../mailbox/LinkMailboxDialog.tsx'
import { emailFields } from './mailFields.ts'

const { Field, PickerField } = fieldsOf(emailFields)

/** The mailboxes from which the server can send. */
export const useSenderMailboxes = ({ skip = false } = {}) =>
  useDataProvider({ entity: 'mailboxConfiguration', data: { id: null, smtpAddress: null }, skip })

/** Whether the sender must be shown: there are several mailboxes, none is selected, or it is not the requested one. */
export function useIsSenderNeeded() {
  const { data } = useSenderMailboxes()
  const { senderAddress } = useMask().params
  const from = useWatch({ name: 'from' })
  return data.length > 1 || !from || (!!senderAddress && senderAddress !== from)
}

/** Selects the mailbox from which the mail is sent. */
export function SenderField({ isReadOnly, autoFocus }: { isReadOnly: boolean; autoFocus: boolean }) {
  const t = useT()
  const { senderAddress } = useMask().params
  const from = useWatch({ name: 'from' })
  if (isReadOnly) return <Field name="from" label="MASK.SENDER" layout="full" disabled />
  return (
    <>
      <PickerField
        name="from"
        label="MASK.SENDER"
        layout="full"
        required
        autoFocus={autoFocus}
        picker={<MailboxPicker />}
        footer={<LinkMailbox />}
        toItem={(address) => address && { id: address, mailboxPrimaryAddress: address }}
        fromItem={({ mailboxPrimaryAddress }) => mailboxPrimaryAddress}
        text={(address) => address}
      />
      {senderAddress && senderAddress !== from && (
        <p className={text.caption}>
          {t('EMAIL.PLEASE_USE_MAILBOX')} <b>{senderAddress}</b>
        </p>
      )}
    </>
  )
}

const addressOf = ({ mailboxPrimaryAddress }: AnyRecord) => String(mailboxPrimaryAddress)

/** The linked mailboxes by address, because a mail only stores the address. */
function MailboxPicker(picker: PickerProps) {
  const { email } = useUser()!
  // The server can send from the user's own address although its mailbox is not linked.
  const isOwn = useSenderMailboxes().data.some((mailbox) => mailbox?.smtpAddress === email)
  return (
    <SimpleEntityPicker
      {...picker}
      entity="mailbox"
      first={isOwn ? { id: email, mailboxPrimaryAddress: email } : undefined}
      filterBy="mailboxPrimaryAddress"
      sortBy="mailboxPrimaryAddress"
      sortFixedData
      favorites
      getItemKey={addressOf}
    />
  )
}

/** Links a mailbox for an address that the server cannot send from yet. */
function LinkMailbox() {
  const t = useT()
  const closePicker = use(ClosePickerContext)
  const { open, close } = useDialogs()
  const link = () => {
    closePicker()
    const { id } = open(LinkMailboxDialog, { onClose: () => close(id) })
  }
  return (
    <PickerFooterBar>
      <PickerFooterButton startIcon={<Plus size={18} aria-hidden />} onClick={link}>
        {t('COMMON.ADD', { name: t('COMMON.MAILBOX') })}
      </PickerFooterButton>
    </PickerFooterBar>
  )
}
