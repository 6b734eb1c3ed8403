import { createContext, type KeyboardEvent as KeyEvent, use, useEffect, useRef, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { SearchIcon } from '../../ui/look/icons.tsx'
import { useTable } from '../grid/stateBag.tsx'
import type { TableInstance } from '../grid/types.ts'
import css from './toolbar.module.css'

const QUIET = 200

/** Some lists have no column that could be searched. */
export const hasQuickSearch = ({ listColumns }: TableInstance) => listColumns.some(({ quickSearch }) => quickSearch)

/** True where the user opens a list in order to find something. */
export const StartInSearchContext = createContext(false)

/** Searches a list as one types, once the typing pauses. */
export function TableSearchField({ fieldStyle }: { fieldStyle: 'fill' | 'underline' }) {
  const t = useT()
  const table = useTable()
  const searched = table.state.searchFilterText
  const [text, setText] = useState(searched)
  const [followed, setFollowed] = useState(searched)
  if (followed !== searched) {
    // somebody else changed it, such as the button of an empty list
    setFollowed(searched)
    setText(searched)
  }
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const search = (next: string, delay: number) => {
    setText(next)
    clearTimeout(timer.current)
    timer.current = setTimeout(() => table.change({ searchFilterText: next }), delay)
  }
  return (
    <LabeledInput
      data-test-id="table-search-input"
      className={css.search}
      fieldStyle={fieldStyle}
      label={t('INPUTS.QUICKSEARCH')}
      autoFocus={use(StartInSearchContext)}
      value={text}
      onChange={(event) => search(event.target.value, QUIET)}
      onKeyDown={enterRows}
      onClear={text ? () => search('', 0) : undefined}
      endAdornment={text ? undefined : <SearchIcon />}
    />
  )
}

/** Arrow down leads from the search into the rows. */
function enterRows(event: KeyEvent<HTMLInputElement>) {
  const grid = event.currentTarget.closest('[data-test-id=table]')?.querySelector<HTMLElement>('[role=grid]')
  if (event.key !== 'ArrowDown' || !grid) return
  event.preventDefault()
  grid.focus()
  // The grid selects its first row then.
  grid.dispatchEvent(new KeyboardEvent('keydown', event.nativeEvent))
}
