import type { ComponentProps, MouseEvent, ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { ButtonOrLink } from '../buttons/link.tsx'
import { CloseIcon } from '../look/icons.tsx'
import css from './field.module.css'

/** A link or button at the right end of a field, such as "call this number". */
export interface InputAction extends Pick<ComponentProps<'a'>, 'href' | 'target' | 'rel'> {
  icon: ReactNode
  /** The purpose of the link, for screen readers and as a tooltip. */
  title?: string
  onClick?: (event: MouseEvent<HTMLAnchorElement>) => void
}

interface Props {
  actions?: InputAction[]
  iconRight?: ReactNode
  onClear?: () => void
  filled: boolean
  disabled?: boolean
}

/** The right end of a field: links and the clear button, or else an icon. */
export function FieldTrail({ actions, iconRight, onClear, filled, disabled }: Props) {
  const t = useT()
  const usable = actions || (onClear && filled && !disabled)
  return (
    <span className={css.trail} onClick={(event) => event.stopPropagation()}>
      {!usable && iconRight}
      {/* Links also work in read-only fields, because they change nothing. */}
      {actions?.map(({ icon, title, ...link }, index) => (
        <ButtonOrLink key={link.href ?? index} className={css.action} title={title} aria-label={title} {...link}>
          {icon}
        </ButtonOrLink>
      ))}
      {usable && onClear && !disabled && (
        // Not reachable with Tab, because the keyboard can clear the field directly.
        <button type="button" tabIndex={-1} className={css.action} aria-label={t('COMMON.CLEAR')} onClick={onClear}>
          <CloseIcon size={20} />
        </button>
      )}
    </span>
  )
}
