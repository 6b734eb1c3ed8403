import type { ComponentProps } from 'react'
import { useT } from '../../i18n/texts.ts'
import { mergeRefs } from '../../lib/dom.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { useAutoFocus } from '../lists/listNavigation.ts'
import { CloseIcon, SearchIcon } from '../look/icons.tsx'
import css from './SearchBar.module.css'

export interface SearchBarProps
  extends Pick<
    ComponentProps<'input'>,
    | 'onChange'
    | 'onKeyUp'
    | 'onKeyDown'
    | 'onFocus'
    | 'onClick'
    | 'onBlur'
    | 'placeholder'
    | 'disabled'
    | 'name'
    | 'ref'
    | 'role'
    | 'aria-expanded'
    | 'aria-controls'
    | 'aria-activedescendant'
  > {
  inputValue: string
  /** Focuses the search field shortly after it appears. */
  autofocus?: boolean
  /** Shows a button that empties the field. */
  onClear?: () => void
  className?: string
}

export function SearchBar({
  inputValue,
  autofocus,
  onClear,
  className = '',
  placeholder,
  onKeyDown,
  ref,
  ...input
}: SearchBarProps) {
  const t = useT()
  const field = useAutoFocus<HTMLInputElement>(!!autofocus, true)
  return (
    <div className={`${css.bar} ${className}`}>
      <span className={css.icon}>
        <SearchIcon />
      </span>
      <input
        {...input}
        ref={mergeRefs(field, ref)}
        type="search"
        size={1}
        autoComplete="off"
        enterKeyHint="search"
        aria-label={placeholder || t('PICKER.SEARCH.DEFAULT')}
        placeholder={placeholder}
        className={css.input}
        value={inputValue}
        onKeyDown={(event) => {
          onKeyDown?.(event)
          // Otherwise Enter would submit a surrounding form.
          if (event.key === 'Enter') event.preventDefault()
        }}
      />
      {onClear && (
        <IconButtonWithTooltip
          quiet
          size="large"
          icon={<CloseIcon size={18} />}
          tooltip={t('COMMON.CLEAR')}
          onClick={onClear}
        />
      )}
    </div>
  )
}
