import type { ComponentProps, ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import type { Action } from '../buttons/actions.ts'
import { ButtonOrLink } from '../buttons/link.tsx'
import { CloseIcon } from '../look/icons.tsx'
import css from './field.module.css'

/** A link or button at the right end of a field, such as "call this number". */
export interface InputAction
  extends Pick<Action, 'title' | 'IconComponent' | 'href' | 'onClick'>,
    Pick<ComponentProps<'a'>, 'target' | 'rel'> {}

interface Props {
  actions?: InputAction[]
  iconRight?: ReactNode
  onClear?: () => void
  filled: boolean
  disabled?: boolean
  /** Whether the arrow keys reach the actions from the field. Otherwise Tab does. */
  isAfterField: boolean
}

/** The right end of a field: links and the clear button, or else an icon. */
export function FieldTrail({ actions, iconRight, onClear, filled, disabled, isAfterField }: Props) {
  const t = useT()
  const usable = actions || (onClear && filled && !disabled)
  return (
    <span className={css.trail} onClick={(event) => event.stopPropagation()}>
      {!usable && iconRight}
      {/* Never disabled: users who may only read can still call and write. */}
      {actions?.map(({ IconComponent, title, ...link }) => (
        <ButtonOrLink
          key={title}
          tabIndex={isAfterField ? -1 : 0}
          aria-keyshortcuts={isAfterField ? 'ArrowRight' : undefined}
          className={css.action}
          title={title}
          aria-label={title}
          {...link}
        >
          <IconComponent size={20} strokeWidth={1.75} aria-hidden />
        </ButtonOrLink>
      ))}
      {usable && onClear && !disabled && (
        // Not reachable with keys, because the keyboard can clear the field directly.
        <button
          type="button"
          tabIndex={-1}
          data-clear=""
          className={css.action}
          aria-label={t('COMMON.CLEAR')}
          onClick={onClear}
        >
          <CloseIcon size={20} />
        </button>
      )}
    </span>
  )
}
