import ClickAwayListener from '@mui/material/ClickAwayListener'
import type { ReactNode } from 'react'
import { SearchBar, type SearchBarProps } from './SearchBar.tsx'
import css from './SearchBarWithDropdown.module.css'

interface Props extends SearchBarProps {
  /** The results are shown. */
  active?: boolean
  dropdown?: { items?: ReactNode; suggestions?: ReactNode; footer?: ReactNode }
  /** The results follow the bar over the whole width, without suggestions and footer. */
  mobile?: boolean
  /** The results push down what comes after them. */
  staticPosition?: boolean
  /** Somebody pressed beside the search. */
  onHideDropDown?: () => void
}

/** A search bar that grows into a card with its results. */
export function SearchBarWithDropdown({
  active,
  dropdown: { items, suggestions, footer } = {},
  mobile,
  staticPosition,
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
        {active && mobile && items && <div className={css.inline}>{items}</div>}
        {active && !mobile && (
          <div className={css.panel} data-static={staticPosition ? '' : undefined}>
            <div className={css.items}>{items}</div>
            {suggestions}
            {footer}
          </div>
        )}
      </div>
    </ClickAwayListener>
  )
}
