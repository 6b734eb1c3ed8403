/*
 * Shows the approval part of an invoice: a picker for the employee who should approve it, and two
 * buttons that sign the invoice or take a signature back. Both buttons share one component, bound
 * to a form field by name. The field holds a person or nothing, and that value alone decides the
 * icon, the label and what the next click does.
 */
import { CircleCheck, Lock, LockOpen } from 'lucide-react'
import type { ReactNode } from 'react'
import { useUser } from '../../../core/user.tsx'
import { useT } from '../../../i18n/texts.ts'
import { useMaskController } from '../../../masks/fields/binding.tsx'
import { FormSection } from '../../../masks/frame/FormSection.tsx'
import { layoutClass } from '../../../masks/frame/MaskGrid.tsx'
import { MaskBaseActionButton } from '../../../masks/frame/maskControls.ts'
import button from '../../../ui/buttons/button.module.css'
import { fields } from '../invoiceFields.ts'
import css from './sections.module.css'

const { EmployeePickerField } = fields

/** Who is to approve the invoice, who has approved it, and who has blocked its booking. */
export function ApprovalSection() {
  const t = useT()
  return (
    <FormSection title="MASK.PERMIT">
      <EmployeePickerField name="approvalByUser" label="INPUTS.APPROVAL_BY" />
      <div className={`${css.signs} ${layoutClass('long')}`}>
        <SignButton
          name="releaseUser"
          icon={() => <CircleCheck size={20} />}
          label={(user) => (user ? t('INPUTS.APPROVED_BY', { name: user.displayName }) : t('INPUTS.AUTHORIZE'))}
        />
        <SignButton
          name="blockedByUser"
          icon={(user) => (user ? <Lock size={20} /> : <LockOpen size={20} />)}
          label={(user) => t(user ? 'INPUTS.REMOVE_ACCOUNTING_LOCK' : 'INPUTS.SET_ACCOUNTING_LOCK')}
        />
      </div>
    </FormSection>
  )
}

/**
 * The part of a user that a signature keeps: the id to store and the name for the label.
 */
interface Person {
  id: number
  displayName: string
}

interface Props {
  /**
   * The form field that the button toggles.
   */
  name: 'releaseUser' | 'blockedByUser'
  /**
   * Called with the field's value on each render, so the icon can follow the state. The lock
   * closes as soon as someone is entered.
   */
  icon: (user: Person | null) => ReactNode
  /**
   * Gets null while nobody has signed, so it must offer the action then and not read a name.
   */
  label: (user: Person | null) => string
}

/** Enters the current user's name, or removes the name that is there. */
function SignButton({ name, icon, label }: Props) {
  // The person who signs, not necessarily the one in the field.
  const user = useUser()
  const { value, onChange } = useMaskController({ name }).field
  // A click on a filled field clears it, whoever is entered there, and a click on an empty one
  // enters the current user. Only the form value changes here, so the icon, label and color follow
  // at once.
  return (
    <MaskBaseActionButton
      className={button.action}
      alignment="left"
      icon={icon(value)}
      title={label(value)}
      color={value ? 'text01' : undefined}
      onClick={() => onChange(value ? null : { id: user?.benutzerCode, displayName: user?.displayName })}
    />
  )
}
