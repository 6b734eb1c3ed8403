import type { ComponentProps, ReactNode } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import css from './PeopleFrame.module.css'
import { PeopleSidebar } from './PeopleSidebar.tsx'
import { PeopleToolbar } from './PeopleToolbar.tsx'
import { usePeopleChoice } from './shownPeople.ts'

interface Props extends ComponentProps<typeof PeopleToolbar> {
  /** People are chosen elsewhere, or cannot be. */
  hidesSidebar?: boolean
  head: ReactNode
  /** What else is shown or not; a phone has no room for it. */
  footer: ReactNode
  /** The last of them fills the frame. */
  children: ReactNode
}

/** The calendar of some people, and around it who they are. */
export function PeopleFrame({ hidesSidebar, head, footer, children, ...toolbar }: Props) {
  const t = useT()
  const isWide = useIsScreenFrom('md')
  const { userIds } = usePeopleChoice()
  return (
    <div className={css.frame}>
      {isWide && !hidesSidebar && <PeopleSidebar />}
      <div className={css.main}>
        {head}
        {!userIds.length && <p className={css.alert}>{t('CALENDAR.NO_USERS_SELECTED_ALERT')}</p>}
        {children}
      </div>
      {isWide ? footer : <PeopleToolbar {...toolbar} />}
    </div>
  )
}
