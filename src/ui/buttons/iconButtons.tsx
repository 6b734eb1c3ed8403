import { useT } from '../../i18n/texts.ts'
import { type ActionName, actionLooks } from './actions.ts'
import { type IconButtonProps, IconButtonWithTooltip } from './IconButtonWithTooltip.tsx'

interface Props extends Partial<IconButtonProps> {
  action: ActionName
  iconSize?: number
}

/** An action as an icon button. */
export function ActionIconButton({ action, iconSize = 20, disableReason, ...button }: Props) {
  const t = useT()
  const { title, IconComponent } = actionLooks[action]
  return (
    <IconButtonWithTooltip
      icon={<IconComponent size={iconSize} />}
      tooltip={t(title)}
      disableReason={disableReason ?? t('RIGHTS.MISSING')}
      {...button}
    />
  )
}

export const ColumnsButton = (button: Partial<IconButtonProps>) => <ActionIconButton action="columns" {...button} />
export const RemoveButton = (button: Omit<Props, 'action'>) => <ActionIconButton action="remove" {...button} />
