import { useRef, useState } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { useEmailAddressCheck } from '../../core/emailAddress.ts'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord } from '../../data/request.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { MailRecipient } from '../../masks/email/recipients.ts'
import { useMaskController } from '../../masks/fields/binding.tsx'
import { MaskPickerTargetButton } from '../../masks/fields/PickerField.tsx'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { MaskChip } from '../../masks/frame/maskControls.ts'
import { useMask } from '../../masks/mask.tsx'
import { linkPartner } from '../../masks/record/linkedRecords.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { useIsSaving } from '../../masks/saving/useRecordEditor.ts'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { ChipList } from '../../ui/look/Chip.tsx'
import text from '../../ui/look/text.module.css'
import { identify } from './knownRecipients.ts'
import { MailRecipientPicker } from './MailRecipientPicker.tsx'
import { bareAddress, recipientsOf, toStored } from './storedRecipients.ts'

interface Props {
  name: 'toMailContacts' | 'ccMailContacts' | 'bccMailContacts'
  /** The field with the plain addresses. */
  plain: 'to' | 'cc' | 'bcc'
  label: TextKey
  required?: boolean
  autoFocus?: boolean
  /** The mail has already been sent. */
  isReadOnly: boolean
}

/** Limits the visible recipients, so that a mail to all customers leaves room for the text. */
const SHOWN = 20

export function RecipientsField({ name, plain, label, required, autoFocus, isReadOnly }: Props) {
  const t = useT()
  const { value, onChange, error } = useMaskController({ name }).field
  const { setValue, getValues } = useFormContext()
  const partner = useWatch({ name: 'businessPartner' })
  const [isUnfolded, unfold] = useState(false)
  const recipients = recipientsOf(value, getValues(plain))
  const fileWith = useFileWithRecipient()

  /** Recipients of a copy do not change the assignment of the mail. */
  const isCopy = () => plain !== 'to' && !!getValues('to')
  const read = useReadRecords()
  const isSaving = useLatest(useIsSaving())
  const choose = async (chosen: MailRecipient[]) => {
    const stored = toStored(chosen)
    if (!isCopy()) setValue('isAddressed', true)
    onChange(stored)
    if (chosen.length !== 1 || isCopy()) return
    // The form keeps recipients without their records, which are needed for the one who is left after others are removed.
    const isStored = !chosen[0]!.contact && !chosen[0]!.id?.startsWith('Email_')
    const [only] = isStored ? await identify(chosen, read) : chosen
    if (!isStored || (!isSaving.current && getValues(name) === stored)) fileWith(only!)
  }
  /** Finds the records of typed addresses. Until then they are already recipients, so that the mail can be sent. */
  const findRecords = async (added: MailRecipient[]) => {
    const known = (await identify(added, read)).filter(({ contact }) => contact)
    const now = recipientsOf(getValues(name), getValues(plain))
    const found = now.map((one) => known.find(({ mailAddress }) => mailAddress === one.mailAddress) ?? one)
    // A change during a save would keep the form open.
    if (!isSaving.current && !isEqual(found, now)) void choose(found)
  }
  const chips = recipients.length > 0 && (
    <ChipList>
      {recipients.slice(0, isUnfolded ? undefined : SHOWN).map((one) => (
        <MaskChip
          key={one.mailAddress}
          label={one.mailAddress}
          maxWidth={18}
          {...(isReadOnly && { disabled: true })}
          handleDelete={() => void choose(recipients.filter((other) => other !== one))}
        />
      ))}
      {recipients.length > SHOWN && !isUnfolded && (
        <button type="button" className={text.link} onClick={() => unfold(true)}>
          {t('COMMON.COUNT_MORE', { count: recipients.length - SHOWN })}
        </button>
      )}
    </ChipList>
  )
  const target = { className: layoutClass('full'), label: t(label), value: chips || undefined, multiline: true }
  if (isReadOnly) return <MaskPickerTargetButton {...target} disabled />
  return (
    <PickerPopover
      picker={
        <MailRecipientPicker
          multiple
          value={recipients}
          onChange={(chosen: MailRecipient[]) => {
            void choose(chosen)
            const added = chosen.filter(
              ({ id }) => id?.startsWith('Email_') && !recipients.some((one) => one.id === id),
            )
            if (added.length) void findRecords(added)
          }}
          businessPartner={partner?.data}
        />
      }
    >
      {({ ref, onClick }) => (
        <MaskPickerTargetButton {...target} {...{ name, ref, required, autoFocus, onClick, error }} />
      )}
    </PickerPopover>
  )
}

/** Assigns a new mail to its only recipient, unless the user has assigned it. */
function useFileWithRecipient() {
  const { isCreateMode, data = {} } = useMask()
  const { getValues, setValue } = useFormContext()
  const checkAddress = useEmailAddressCheck()
  /** The assignment that this hook has set. Another recipient replaces it, but not one that the user has chosen. */
  const filed = useRef<Assignment>(undefined)
  return ({ mailAddress, contact }: MailRecipient) => {
    const initial = { businessPartner: data.businessPartner, contact: data.contact }
    const isFiled = Object.entries(filed.current ?? initial).some(([name, value]) => !isEqual(getValues(name), value))
    if (!isCreateMode || isFiled) return
    checkAddress(bareAddress(mailAddress))
    const first = recipientsOf('', data.to)
    const isInitial = first.some((one) => bareAddress(one.mailAddress) === bareAddress(mailAddress))
    // The mail must not greet the first recipient if an address without a record has replaced them.
    const withoutRecord = first.length > 0 && !isInitial ? { ...initial, contact: null } : undefined
    const next = assignmentOf(contact, !isInitial || !!filed.current) ?? withoutRecord
    const company = companyIn(getValues())
    for (const [name, value] of Object.entries(next ?? initial)) setValue(name, value, { shouldDirty: true })
    // A project belongs to its company.
    if (company && company !== companyIn(getValues())) setValue('project', null, { shouldDirty: true })
    filed.current = next
  }
}

const companyIn = ({ businessPartner }: FormValues) =>
  businessPartner?.data && `${businessPartner.businessPartnerType} ${businessPartner.data.id}`

type Assignment = Record<'businessPartner' | 'contact', AnyRecord | null | undefined>

function assignmentOf(contact: AnyRecord | null | undefined, withContact: boolean): Assignment | undefined {
  const type = contact?.__typename
  if (type === 'Kunde' || type === 'Lieferant') return { businessPartner: linkPartner(contact!), contact: null }
  const partner: AnyRecord | undefined = contact?.businessPartner?.data
  if (type === 'Ansprechpartner' && withContact && partner) return { businessPartner: linkPartner(partner), contact }
  return undefined
}
