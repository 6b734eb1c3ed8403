import { type KeyboardEventHandler, useRef } from 'react'
import { useT } from '../i18n/texts.ts'
import { IconButtonWithTooltip } from '../ui/IconButtonWithTooltip.tsx'
import { ArrowBackIcon, CloseIcon, SearchIcon } from '../ui/icons.tsx'
import css from './PickerSearchField.module.css'

interface Props {
  value: string
  onChange: (text: string) => void
  placeholder?: string
  onKeyDown?: KeyboardEventHandler
  autoFocus?: boolean
  disabled?: boolean
  /** Where a picker takes the whole screen: the way out. */
  onBack?: () => void
  /** The list that the field searches, and its marked entry: for screen readers. */
  listId?: string
  activeId?: string
}

/** The search line at the top of a picker. */
export function PickerSearchField({
  value,
  onChange,
  placeholder,
  onKeyDown,
  autoFocus,
  disabled,
  onBack,
  listId,
  activeId,
}: Props) {
  const t = useT()
  const input = useRef<HTMLInputElement>(null)
  return (
    <div className={css.search}>
      {onBack && (
        <IconButtonWithTooltip
          quiet
          aria-label={t('LOGIN.MFA.BACK')}
          icon={<ArrowBackIcon size={20} />}
          onClick={onBack}
        />
      )}
      <input
        ref={input}
        role="combobox"
        aria-expanded
        aria-controls={listId}
        aria-activedescendant={activeId}
        aria-label={placeholder}
        // biome-ignore lint/a11y/noAutofocus: a picker is opened in order to type
        autoFocus={autoFocus}
        autoComplete="off"
        placeholder={placeholder}
        value={value}
        disabled={disabled}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={onKeyDown}
      />
      <IconButtonWithTooltip
        quiet
        aria-label={t('COMMON.CLEAR')}
        disabled={disabled || !value}
        icon={value ? <CloseIcon size={20} /> : <SearchIcon />}
        onClick={() => {
          onChange('')
          input.current?.focus()
        }}
      />
    </div>
  )
}
