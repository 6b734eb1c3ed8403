import type { ComponentProps, ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import css from './PeopleFrame.module.css'
import { PeopleSidebar } from './PeopleSidebar.tsx'
import { PeopleToolbar } from './PeopleToolbar.tsx'
import { usePeopleChoice } from './shownPeople.ts'

interface Props extends ComponentProps<typeof PeopleToolbar> {
  /** Hides the list of people if they are chosen elsewhere, or cannot be chosen. */
  hidesSidebar?: boolean
  head?: ReactNode
  /** Display options below the list of people, or below everything. Both are hidden on phones. */
  sideFooter?: ReactNode
  footer?: ReactNode
  /** The last child fills the frame. */
  children: ReactNode
}

/** A calendar of several people, with the list of people beside it. */
export function PeopleFrame({ hidesSidebar, head, sideFooter, footer, children, ...toolbar }: Props) {
  const t = useT()
  const isWide = useIsScreenFrom('md')
  const { userIds } = usePeopleChoice()
  return (
    <div className={css.frame}>
      {isWide && !hidesSidebar && <PeopleSidebar>{sideFooter}</PeopleSidebar>}
      <div className={css.main}>
        {head}
        {!userIds.length && <p className={css.alert}>{t('CALENDAR.NO_USERS_SELECTED_ALERT')}</p>}
        {children}
      </div>
      {isWide ? footer : <PeopleToolbar {...toolbar} />}
    </div>
  )
}
