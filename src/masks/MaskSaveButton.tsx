import { Save } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useT } from '../i18n/texts.ts'
import shared from '../ui/button.module.css'
import { Tooltip } from '../ui/Tooltip.tsx'
import css from './MaskSaveButton.module.css'
import { useMask } from './mask.tsx'

export interface SaveButtonProps extends ComponentProps<'button'> {
  /** Said while the button is disabled. */
  disableReason?: string
  loading?: boolean
}

/** On narrow screens only its icon is shown. */
export function MaskSaveButton({ disableReason, loading, disabled, ...button }: SaveButtonProps) {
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
        <Save strokeWidth={1.75} aria-hidden />
        <span>{t('INPUTS.SAVE')}</span>
      </button>
    </Tooltip>
  )
}
