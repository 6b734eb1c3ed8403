import ClickAwayListener from '@mui/material/ClickAwayListener'
import type { ReactNode } from 'react'
import { SearchBar, type SearchBarProps } from './SearchBar.tsx'
import css from './SearchBarWithDropdown.module.css'

interface Props extends SearchBarProps {
  /** Shows the results. */
  active?: boolean
  dropdown?: { items?: ReactNode; suggestions?: ReactNode; footer?: ReactNode }
  /** The results fill the column of the search bar, with the footer at the end. */
  mobile?: boolean
  /** Shown before the search bar. */
  backButton?: ReactNode
  /** Called when the user clicks outside the search. */
  onHideDropDown?: () => void
}

/** A search bar that expands to a card with its results. */
export function SearchBarWithDropdown({
  active,
  dropdown: { items, suggestions, footer } = {},
  mobile,
  backButton,
  onHideDropDown,
  className = '',
  ...bar
}: Props) {
  return (
    <ClickAwayListener mouseEvent="onPointerDown" touchEvent={false} onClickAway={() => onHideDropDown?.()}>
      <div
        className={`${css.root} ${className}`}
        data-active={active ? '' : undefined}
        data-mobile={mobile ? '' : undefined}
      >
        <div className={css.bar}>
          {backButton}
          <SearchBar {...bar} className={css.field} />
        </div>
        {active && (
          <div className={css.panel}>
            <div className={css.items}>
              {items}
              {mobile && suggestions}
            </div>
            {!mobile && suggestions}
            {footer}
          </div>
        )}
      </div>
    </ClickAwayListener>
  )
}
