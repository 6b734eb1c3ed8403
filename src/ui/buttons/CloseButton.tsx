import { useT } from '../../i18n/texts.ts'
import { CloseIcon } from '../look/icons.tsx'
import { type IconButtonProps, IconButtonWithTooltip } from './IconButtonWithTooltip.tsx'

/** The button that closes a dialog, a panel or a message. */
export function CloseButton(props: Pick<IconButtonProps, 'hideTooltip' | 'onClick' | 'quiet' | 'size'>) {
  const t = useT()
  return <IconButtonWithTooltip quiet icon={<CloseIcon size={20} />} tooltip={t('ALERTS.CLOSE')} {...props} />
}
