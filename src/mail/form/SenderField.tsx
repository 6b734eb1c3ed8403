import { useWatch } from 'react-hook-form'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { fieldsOf } from '../../masks/fieldsOf.ts'
import { useMask } from '../../masks/mask.tsx'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import text from '../../ui/text.module.css'
import { emailFields } from './fields.ts'

const { Field, PickerField } = fieldsOf(emailFields)

/** Whether the sender says something: there are several, or it is not the one that was asked for. */
export function useIsSenderNeeded() {
  const { data } = useDataProvider({ entity: 'mailboxConfiguration', data: { id: null, smtpAddress: null } })
  const { senderAddress } = useMask().params
  const from = useWatch({ name: 'from' })
  return data.length > 1 || !from || (!!senderAddress && senderAddress !== from)
}

/** From which mailbox a mail is sent. */
export function SenderField({ isReadOnly }: { isReadOnly: boolean }) {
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
        picker={<SimpleEntityPicker entity="mailbox" filterBy="mailboxPrimaryAddress" />}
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
