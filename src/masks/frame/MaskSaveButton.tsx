import { type LucideIcon, Save } from 'lucide-react'
import type { ComponentProps } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import shared from '../../ui/buttons/button.module.css'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import spinner from '../../ui/waiting/Spinner.module.css'
import { useMask } from '../mask.tsx'
import css from './MaskSaveButton.module.css'

export interface SaveButtonProps extends ComponentProps<'button'> {
  /** The tooltip of the disabled button. */
  disableReason?: string
  loading?: boolean
  /** Replaces the label if the form does more than save. */
  label?: TextKey
  Icon?: LucideIcon
}

/** On narrow screens only the icon is visible. */
export function MaskSaveButton({
  disableReason,
  loading,
  disabled,
  label = 'INPUTS.SAVE',
  Icon = Save,
  ...button
}: SaveButtonProps) {
  const t = useT()
  const { wip } = useMask()
  return (
    <Tooltip title={disableReason} activateForDisabled placement="bottom">
      <button
        type="submit"
        {...button}
        className={`${shared.primary} ${css.save}`}
        disabled={disabled || loading || wip}
        aria-busy={loading}
      >
        <Icon size={20} className={loading ? spinner.spinner : undefined} strokeWidth={1.75} aria-hidden />
        <span>{t(label)}</span>
      </button>
    </Tooltip>
  )
}
