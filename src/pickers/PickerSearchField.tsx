import { type HTMLAttributes, type KeyboardEventHandler, type ReactNode, type Ref, use, useRef } from 'react'
import { useT } from '../i18n/texts.ts'
import { mergeRefs } from '../lib/dom.ts'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { asTyped } from '../ui/fields/fieldEntry.ts'
import { ArrowBackIcon, CloseIcon, SearchIcon } from '../ui/look/icons.tsx'
import { PickerLabelContext } from './PickerPopover.tsx'
import css from './PickerSearchField.module.css'

interface Props {
  value: string
  onChange: (text: string) => void
  /** Also the accessible name; by default "Search". */
  placeholder?: string
  onKeyDown?: KeyboardEventHandler<HTMLInputElement>
  autoFocus?: boolean
  disabled?: boolean
  inputMode?: HTMLAttributes<HTMLElement>['inputMode']
  /** Closes a fullscreen picker. */
  onBack?: () => void
  /** The ids of the searched list and its active option, for screen readers. */
  listId?: string
  activeId?: string
  /** Further buttons in the row. */
  children?: ReactNode
  ref?: Ref<HTMLInputElement>
}

export function PickerSearchField({
  value,
  onChange,
  placeholder: wanted,
  onKeyDown,
  autoFocus,
  disabled,
  inputMode,
  onBack,
  listId,
  activeId,
  children,
  ref,
}: Props) {
  const t = useT()
  const placeholder = wanted ?? t('PICKER.SEARCH.DEFAULT')
  const input = useRef<HTMLInputElement>(null)
  const label = use(PickerLabelContext)
  return (
    <div className={css.search} data-fullscreen={onBack && ''}>
      {onBack && (
        <IconButtonWithTooltip
          quiet
          aria-label={t('LOGIN.MFA.BACK')}
          icon={<ArrowBackIcon size={20} />}
          onClick={onBack}
        />
      )}
      {/* The dialog around it already has this name. */}
      {label && (
        <span className={css.label} aria-hidden>
          {label}
        </span>
      )}
      <input
        ref={mergeRefs(input, ref)}
        {...asTyped}
        type="text"
        inputMode={inputMode}
        {...(listId ? { role: 'combobox', 'aria-expanded': true, 'aria-controls': listId } : { role: 'searchbox' })}
        aria-activedescendant={activeId}
        aria-label={placeholder}
        // biome-ignore lint/a11y/noAutofocus: users open a picker in order to type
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
      {children}
    </div>
  )
}
