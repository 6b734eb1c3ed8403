import { Mail } from 'lucide-react'
import type { Ref } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { useEmailTemplateButton } from '../../masks/email/EmailTemplateButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { ButtonWithArrow } from '../../ui/buttons/SplitButton.tsx'

/** Starts an email, or offers templates behind its arrow. */
export function EmailSendButton() {
  const t = useT()
  const { emailTempaltePickerFieldRef: anchor, onClick, onArrowClick } = useEmailTemplateButton()
  const icon = <Mail size={20} strokeWidth={1.75} aria-hidden />
  if (!useIsScreenFrom('md'))
    return (
      <IconButtonWithTooltip
        rootRef={anchor}
        size="large"
        icon={icon}
        tooltip={t('COMMON.EMAIL')}
        onClick={onArrowClick}
      />
    )
  return (
    <ButtonWithArrow
      ref={anchor as Ref<HTMLFieldSetElement>}
      aria-label={t('COMMON.EMAIL')}
      onClick={onClick}
      arrow={{ 'aria-label': t('COMMON.EMAIL_TEMPLATES'), 'aria-haspopup': 'dialog', onClick: onArrowClick }}
    >
      {icon}
      {t('COMMON.EMAIL')}
    </ButtonWithArrow>
  )
}
