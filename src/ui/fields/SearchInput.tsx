import type { ComponentProps } from 'react'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { CloseIcon, SearchIcon } from '../look/icons.tsx'
import { asTyped } from './fieldEntry.ts'
import css from './SearchInput.module.css'

interface Props extends ComponentProps<'input'> {
  label: string
  /** Shows a button that empties the field. */
  onClear?: () => void
}

/** The search of a bar: one line, with its label inside. */
export function SearchInput({ label, onClear, className = '', ...input }: Props) {
  const t = useT()
  return (
    <div className={`${css.search} ${className}`}>
      <SearchIcon size={16} />
      <input {...asTyped} aria-label={label} {...input} />
      {onClear && (
        <IconButtonWithTooltip
          quiet
          size="small"
          icon={<CloseIcon size={16} />}
          tooltip={t('COMMON.CLEAR')}
          // The field keeps the focus, so that the user can type the next word.
          onMouseDown={(event) => event.preventDefault()}
          onClick={onClear}
        />
      )}
    </div>
  )
}
