import { Mail, Phone } from 'lucide-react'
import type { AnyRecord } from '../data/request.ts'
import { useT } from '../i18n/texts.ts'
import { businessPartnerEntity } from '../pickers/BusinessPartnerPicker.tsx'
import type { Outsider } from '../ui/call/CallDialog.tsx'
import { useCall } from '../ui/call/useCall.ts'
import type { InputAction } from '../ui/FieldTrail.tsx'

/** Calls somebody of a company or writes to him, at the end of the field that names him. */
export function useContactActions(partner?: AnyRecord | null, contact?: AnyRecord | null): InputAction[] | undefined {
  const t = useT()
  const call = useCall()
  if (!partner?.id || !contact?.id) return undefined
  const { id, name } = partner
  const { eMail } = contact
  const phone = {
    icon: <Phone size={18} />,
    title: t('FILE_CONTACTS.CALL'),
    onClick: () =>
      call({ partner: { entity: businessPartnerEntity(partner), id, name }, contact: contact as Outsider['contact'] }),
  }
  const write = { href: `mailto:${encodeURIComponent(eMail)}`, icon: <Mail size={18} />, title: t('INPUTS.EMAIL') }
  return eMail ? [phone, write] : [phone]
}
