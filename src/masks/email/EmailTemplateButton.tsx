import { Mail } from 'lucide-react'
import { createContext, type ReactNode, type RefObject, useRef } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useRequired } from '../../lib/useRequired.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { type TemplateEmail, useTemplateEmail } from './useTemplateEmail.tsx'

interface ProviderProps extends TemplateEmail {
  /** The button has two parts: one starts a mail immediately, the other opens the list of templates. */
  isSplit?: boolean
  children: ReactNode
}

interface EmailTemplateButtonState {
  emailTempaltePickerFieldRef: RefObject<HTMLElement | null>
  onClick: () => void
  onArrowClick: () => void
}

const EmailTemplateButtonContext = createContext<EmailTemplateButtonState | undefined>(undefined)

/** Lets other buttons start a mail, too. The list of templates opens at the element that receives the ref. */
export const useEmailTemplateButton = () =>
  useRequired(
    EmailTemplateButtonContext,
    'Context is null. Make sure you wrapped your component with <EmailTemplateButtonContext />',
  )

/** Provides the data for the `EmailTemplateButton`s below, which start a mail about a record. */
export function EmailTemplateButtonProvider({ isSplit = false, children, ...email }: ProviderProps) {
  const anchor = useRef<HTMLElement>(null)
  const { templates, pending, start, choose } = useTemplateEmail(email)
  const open = () => choose(anchor.current)
  const hasChoice = pending || templates.length > 1
  const state: EmailTemplateButtonState = {
    emailTempaltePickerFieldRef: anchor,
    onClick: () => (pending || (hasChoice && !isSplit) ? open() : void start(templates[0])),
    onArrowClick: () => (hasChoice || (templates.length && email.noTemplate) ? open() : void start(templates[0])),
  }
  return <EmailTemplateButtonContext value={state}>{children}</EmailTemplateButtonContext>
}

/** Starts a mail about the current record. If there are several templates, the user chooses one first. */
export function EmailTemplateButton({ disabled, disableReason }: { disabled?: boolean; disableReason?: string }) {
  const t = useT()
  const { emailTempaltePickerFieldRef, onClick } = useEmailTemplateButton()
  return (
    <IconButtonWithTooltip
      size="large"
      rootRef={emailTempaltePickerFieldRef}
      icon={<Mail size={20} strokeWidth={1.75} aria-hidden />}
      tooltip={t('COMMON.EMAIL')}
      disabled={disabled}
      disableReason={disableReason}
      onClick={onClick}
    />
  )
}
