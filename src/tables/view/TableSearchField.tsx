import { createContext, type KeyboardEvent, use, useEffect, useRef, useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { SearchInput } from '../../ui/fields/SearchInput.tsx'
import type { TableInstance } from '../grid/types.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import css from './toolbar.module.css'

const QUIET = 200

/** Some lists have no searchable column. */
export const hasQuickSearch = ({ listColumns }: TableInstance) => listColumns.some(({ quickSearch }) => quickSearch)

/** True where the user opens a list in order to find something. */
export const StartInSearchContext = createContext(false)

/** Searches the list when the user stops typing. `isShort` shows a shorter text in an empty field. */
export function TableSearchField({ isShort }: { isShort?: boolean }) {
  const t = useT()
  const table = useTable()
  const searched = useTableValue(({ state }) => state.searchFilterText)
  const [text, setText] = useState(searched)
  const [followed, setFollowed] = useState(searched)
  if (followed !== searched) {
    // The search was changed elsewhere, for example by the button of an empty list.
    setFollowed(searched)
    setText(searched)
  }
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(timer.current), [])
  const search = (next: string, delay: number) => {
    setText(next)
    clearTimeout(timer.current)
    timer.current = setTimeout(() => table.change({ searchFilterText: next, awaited: undefined }), delay)
  }
  const goToRows = (event: KeyboardEvent) => {
    if (event.key !== 'ArrowDown' || !table.screen.current) return
    event.preventDefault()
    clearTimeout(timer.current)
    table.change({ searchFilterText: text, awaited: { rows: 'first' } })
    table.screen.current.focus()
  }
  return (
    <SearchInput
      data-test-id="table-search-input"
      className={css.most}
      label={t('INPUTS.QUICKSEARCH')}
      placeholder={t(isShort ? 'INPUTS.SEARCH' : 'INPUTS.QUICKSEARCH')}
      autoFocus={use(StartInSearchContext)}
      value={text}
      onChange={(event) => search(event.target.value, QUIET)}
      onKeyDown={goToRows}
      onClear={text ? () => search('', 0) : undefined}
    />
  )
}
