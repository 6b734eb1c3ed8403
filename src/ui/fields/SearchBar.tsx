import type { ComponentProps } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { CloseIcon, SearchIcon } from '../look/icons.tsx'
import { asTyped } from './fieldEntry.ts'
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
    | 'autoFocus'
    | 'role'
    | 'aria-expanded'
    | 'aria-controls'
    | 'aria-activedescendant'
  > {
  inputValue: string
  /** Shows a button that empties the field. */
  onClear?: () => void
  className?: string
}

export function SearchBar({ inputValue, onClear, className = '', placeholder, onKeyDown, ...input }: SearchBarProps) {
  const t = useT()
  return (
    <div className={`${css.bar} ${className}`}>
      <span className={css.icon}>
        <SearchIcon />
      </span>
      <input
        {...input}
        {...asTyped}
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
          // The field keeps the focus, so that the user can type the next word.
          onMouseDown={(event) => event.preventDefault()}
          onClick={onClear}
        />
      )}
    </div>
  )
}
