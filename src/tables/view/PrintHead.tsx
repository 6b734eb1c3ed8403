import { formatDateTime } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { useToday } from '../../lib/useToday.ts'
import { getFilterChipLabel, isFilterValueEmpty } from '../filters/filterKinds.ts'
import { useTableValue } from '../grid/useTable.tsx'
import css from './PrintHead.module.css'

/** The head of a printed list: its name, its filters and the date. */
export function PrintHead() {
  const t = useT()
  const filters = useTableValue(({ columns }) => columns).filter((column) => !isFilterValueEmpty(column))
  const search = useTableValue(({ state }) => state.searchFilterText).trim()
  const conditions = filters.map(getFilterChipLabel)
  if (search) conditions.push(`${t('INPUTS.QUICKSEARCH')}: ${search}`)
  return (
    <header className={css.head}>
      <h1>{document.title}</h1>
      <time>{formatDateTime(useToday(), 'DATE_SIMPLE_4YEAR')}</time>
      {conditions.length > 0 && <p>{conditions.join(' · ')}</p>}
    </header>
  )
}
