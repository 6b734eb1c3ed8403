import { Mail, Phone } from 'lucide-react'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { businessPartnerEntity } from '../../model/objectTypes.ts'
import { useCall } from '../../ui/call/useCall.ts'
import { type Outsider, useTelephoneNumbers } from '../../ui/call/useTelephoneNumbers.ts'
import type { InputAction } from '../../ui/fields/FieldTrail.tsx'

/** Links to call a contact or write to them, for the end of a contact field. */
export function useContactActions(partner?: AnyRecord | null, contact?: AnyRecord | null): InputAction[] | undefined {
  const t = useT()
  const call = useCall()
  const callee = partner?.id && contact?.id ? calleeOf(partner, contact) : undefined
  const { numbers } = useTelephoneNumbers(callee)
  const eMail = callee && contact?.eMail
  const actions: InputAction[] = []
  // The numbers arrive later. On the left, their button does not take the place of the other.
  if (callee && numbers.length)
    actions.push({ IconComponent: Phone, title: t('FILE_CONTACTS.CALL'), onClick: () => call(callee) })
  if (eMail) actions.push({ href: `mailto:${eMail}`, IconComponent: Mail, title: t('INPUTS.EMAIL') })
  return actions.length ? actions : undefined
}

const calleeOf = (partner: AnyRecord, contact: AnyRecord): Outsider => ({
  partner: { entity: businessPartnerEntity(partner), id: partner.id, name: partner.name },
  contact: contact as Outsider['contact'],
})
