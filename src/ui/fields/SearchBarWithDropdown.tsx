import ClickAwayListener from '@mui/material/ClickAwayListener'
import type { ReactNode } from 'react'
import { SearchBar, type SearchBarProps } from './SearchBar.tsx'
import css from './SearchBarWithDropdown.module.css'

interface Props extends SearchBarProps {
  /** The results are shown. */
  active?: boolean
  dropdown?: { items?: ReactNode; suggestions?: ReactNode; footer?: ReactNode }
  /** The results fill the column in which the search stands, with the footer at its end. */
  mobile?: boolean
  /** Somebody pressed beside the search. */
  onHideDropDown?: () => void
}

/** A search bar that grows into a card with its results. */
export function SearchBarWithDropdown({
  active,
  dropdown: { items, suggestions, footer } = {},
  mobile,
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
        <SearchBar {...bar} className={css.bar} />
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
