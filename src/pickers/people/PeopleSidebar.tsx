import type { ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { PeopleActions } from './PeopleActions.tsx'
import { PeopleList } from './PeopleList.tsx'
import css from './people.module.css'
import { usePeopleChoice } from './shownPeople.ts'
import { useAddPeople } from './useAddPeople.tsx'

/** The list of people beside the page. */
export function PeopleSidebar({ children }: { children?: ReactNode }) {
  const t = useT()
  const { renderSaved } = usePeopleChoice()
  const { add, dialog } = useAddPeople()
  return (
    <aside className={css.side} aria-label={t('CALENDAR.SHOWFOR')}>
      <h2 className={css.part}>
        {t('CALENDAR.SHOWFOR')}
        <PeopleActions onAdd={add} />
      </h2>
      <div className={css.scroll}>
        <PeopleList />
      </div>
      {renderSaved && <div className={css.saved}>{renderSaved()}</div>}
      {children}
      {dialog}
    </aside>
  )
}
