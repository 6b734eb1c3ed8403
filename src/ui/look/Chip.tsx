import { X } from 'lucide-react'
import type { MouseEvent, ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import css from './Chip.module.css'

interface ChipProps {
  label: string
  /** Replaces the shown label, for example to say where it can break. */
  children?: ReactNode
  handleDelete?: () => void
  /** Makes the text a button. */
  onClick?: (event: MouseEvent<HTMLElement>) => void
  disabled?: boolean
  /** In rem. */
  maxWidth?: 8 | 18
  color?: 'default' | 'primary'
  className?: string
}

export function Chip({
  label,
  children = label,
  handleDelete,
  onClick,
  disabled,
  maxWidth = 8,
  color,
  className = '',
}: ChipProps) {
  const t = useT()
  const Label = onClick && !disabled ? 'button' : 'span'
  return (
    <span
      className={`${css.chip} ${className}`}
      title={label}
      data-color={color}
      data-wide={maxWidth === 18 ? '' : undefined}
      data-disabled={disabled ? '' : undefined}
    >
      <Label type={onClick && 'button'} className={css.label} onClick={onClick}>
        {children}
      </Label>
      {handleDelete && !disabled && (
        <button
          type="button"
          className={css.remove}
          aria-label={`${t('COMMON.REMOVE')}: ${label}`}
          onClick={(event) => {
            event.stopPropagation()
            handleDelete()
          }}
        >
          <X size={12} strokeWidth={2.5} aria-hidden />
        </button>
      )}
    </span>
  )
}

export const ChipList = ({ children }: { children: ReactNode }) => <div className={css.list}>{children}</div>
