import { type LucideIcon, Save } from 'lucide-react'
import type { ComponentProps } from 'react'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { hasTouchScreen } from '../../lib/dom.ts'
import shared from '../../ui/buttons/button.module.css'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import spinner from '../../ui/waiting/Spinner.module.css'
import { useMask } from '../mask.tsx'
import css from './MaskSaveButton.module.css'

export interface SaveButtonProps extends ComponentProps<'button'> {
  /** The tooltip of the disabled button. `MaskForm` also shows it if the user presses the keys. */
  disableReason?: string
  /** Shows that a save or an upload is running. The button can still be enabled, for example to save what was typed meanwhile. */
  loading?: boolean
  /** Replaces the label if the form does more than save. */
  label?: TextKey
  Icon?: LucideIcon
}

/** The keys that press the form's save button. `MaskForm` also finds the button by them. */
export const SUBMIT_KEYS = 'Control+Enter'

/** On narrow screens only the icon is visible. */
export function MaskSaveButton({
  type = 'submit',
  'aria-keyshortcuts': keys = type === 'submit' ? SUBMIT_KEYS : undefined,
  disableReason,
  loading,
  disabled,
  label = 'INPUTS.SAVE',
  Icon = Save,
  ...button
}: SaveButtonProps) {
  const t = useT()
  const { wip } = useMask()
  const reason = disabled ? disableReason : undefined
  return (
    <Tooltip
      title={reason ?? (!hasTouchScreen() && keys && t('INPUTS.SUBMIT_KEYS'))}
      activateForDisabled={!!reason && hasTouchScreen() ? { activeateOnClick: true } : true}
      placement="bottom"
    >
      <button
        {...button}
        type={type}
        aria-keyshortcuts={keys}
        className={`${shared.primary} ${css.save}`}
        disabled={disabled || wip}
        aria-busy={loading}
        data-reason={reason}
      >
        <Icon size={20} className={loading ? spinner.spinner : undefined} strokeWidth={1.75} aria-hidden />
        <span>{t(label)}</span>
      </button>
    </Tooltip>
  )
}
