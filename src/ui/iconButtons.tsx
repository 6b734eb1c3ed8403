import { useT } from '../i18n/texts.ts'
import { type IconButtonProps, IconButtonWithTooltip } from './IconButtonWithTooltip.tsx'
import { ColumnsIcon, DeleteIcon } from './icons.tsx'

type Props = Omit<IconButtonProps, 'icon'>

export function ColumnsButton(button: Props) {
  const t = useT()
  return <IconButtonWithTooltip {...button} icon={<ColumnsIcon size={20} />} tooltip={t('MASK.COLUMNS')} />
}

export function RemoveButton(button: Partial<IconButtonProps>) {
  const t = useT()
  return (
    <IconButtonWithTooltip
      icon={<DeleteIcon size={20} />}
      tooltip={t('MASK.REMOVE')}
      disableReason={t('RIGHTS.MISSING')}
      {...button}
    />
  )
}
