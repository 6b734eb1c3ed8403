import { useT } from '../i18n/texts.ts'
import { type IconButtonProps, IconButtonWithTooltip } from './IconButtonWithTooltip.tsx'
import { CloseIcon } from './icons.tsx'

/** The cross that takes a dialog, a panel or a notice away. */
export function CloseButton(props: Pick<IconButtonProps, 'hideTooltip' | 'onClick' | 'quiet' | 'size'>) {
  const t = useT()
  return <IconButtonWithTooltip quiet icon={<CloseIcon size={20} />} tooltip={t('ALERTS.CLOSE')} {...props} />
}
