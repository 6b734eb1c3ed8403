import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { CloseIcon } from '../look/icons.tsx'
import css from '../look/layout.module.css'

/** A warning across the whole width of the page. */
export function Banderole({ visible, text, onClose }: { visible: boolean; text: string; onClose?: () => void }) {
  const t = useT()
  return (
    visible && (
      <div className={css.banderole} role="status">
        <span>{text}</span>
        {onClose && (
          <IconButtonWithTooltip
            icon={<CloseIcon size={16} />}
            size="small"
            aria-label={t('ALERTS.CLOSE')}
            onClick={onClose}
          />
        )}
      </div>
    )
  )
}
