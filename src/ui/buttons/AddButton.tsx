import { useT } from '../../i18n/texts.ts'
import { AddIcon } from '../look/icons.tsx'
import css from './button.module.css'
import { type IconButtonProps, IconButtonWithTooltip } from './IconButtonWithTooltip.tsx'

interface Props extends Omit<IconButtonProps, 'icon'> {
  /** Only the icon, for phones. */
  isShort?: boolean
}

/** Creates a record. The only filled button of a list. */
export function AddButton({ isShort = false, ...button }: Props) {
  const t = useT()
  return (
    <IconButtonWithTooltip
      strong
      disableReason={t('RIGHTS.MISSING')}
      {...button}
      tooltip={t('COMMON.NEW')}
      hideTooltip={!isShort && !button.disabled}
      className={`${css.add} ${button.className ?? ''}`}
      icon={
        <>
          <AddIcon size={20} />
          {!isShort && t('COMMON.NEW')}
        </>
      }
    />
  )
}
