/*
 * Combines the user's vacation figures for the current year with the calendar of absences and the
 * way to a new request. Screen width and orientation decide where the figures stand, whether the
 * range can be switched and whether the header has a request button. The button, a day and an
 * absence in the calendar all lead to the same dialog through `open`, and what is passed to it
 * decides what the dialog shows.
 */
import { DateTime } from 'luxon'
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import type { Absence } from '../../data/absences.ts'
import { hasUserRight, UserRight } from '../../data/rights.ts'
import { useVacationEntitlement } from '../../data/vacationEntitlement.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom, useIsUpright } from '../../lib/dom.ts'
import { useToday } from '../../lib/useToday.ts'
import { EntityPickerTab, EntityPickerTabBar } from '../../pickers/EntityPickerTabBar.tsx'
import button from '../../ui/buttons/button.module.css'
import { PageBackButton } from '../../ui/buttons/PageBackButton.tsx'
import { AddIcon } from '../../ui/look/icons.tsx'
import page from '../../ui/look/page.module.css'
import text from '../../ui/look/text.module.css'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { AbsenceCalendar } from './AbsenceCalendar.tsx'
import { AbsenceFigures } from './AbsenceFigures.tsx'
import { AbsencePeople } from './AbsencePeople.tsx'
import css from './VacationPage.module.css'
import { VacationRequestDialog } from './VacationRequestDialog.tsx'

export function VacationPage() {
  const t = useT()
  useDocumentTitle(t('VACATION.TITLE'))
  const user = useUser()
  const [isWide, isUpright] = [useIsScreenFrom('md'), useIsUpright()]
  // A narrow screen does not change this setting. It only passes `year` to the calendar, so the
  // user's choice applies again as soon as the screen is wide.
  const range = useSetting(SettingsCatalogue.vacationTimeRange())
  const year = DateTime.fromISO(useToday()).year
  // Only the year of today is requested, whatever period the calendar shows.
  const { stats } = useVacationEntitlement({ userId: user?.benutzerCode, years: [year] })
  // True without the right to open the vacation calendar. The people and the calendar get the same
  // value, so that they agree on whether others can be shown.
  const isAlone = !hasUserRight(UserRight.UrlaubskalenderAufrufen, user?.benutzerRechte)
  const openOverlay = useOpenOverlay()
  // An empty object starts a request for tomorrow, a `date` starts it on that day, and an
  // `absence` shows the stored entry locked.
  const open = (shown: { date?: string; absence?: Absence }) =>
    openOverlay({ width: 'small', view: <VacationRequestDialog {...shown} /> })
  // Created once for two possible places: the header on wide or landscape screens, a bar below it
  // on narrow upright ones. The two conditions are exact opposites, so a change to one must be
  // made to the other, or the figures appear twice or not at all.
  const figures = stats.map((stats) => <AbsenceFigures key={stats.year} stats={stats} className={css.figures} />)
  return (
    <div className={page.page}>
      <header className={`${page.head} ${css.head}`}>
        <PageBackButton href="/more" />
        <h1 className={isWide ? text.heading3 : text.heading4}>{t('VACATION.TITLE')}</h1>
        {(isWide || !isUpright) && figures}
        {isWide && (
          <>
            <EntityPickerTabBar value={range.value} onChange={(value) => void range.set(value)}>
              <EntityPickerTab value="month">{t('COMMON.MONTH')}</EntityPickerTab>
              <EntityPickerTab value="year">{t('COMMON.YEAR')}</EntityPickerTab>
            </EntityPickerTabBar>
            <button type="button" className={button.primary} aria-haspopup="dialog" onClick={() => open({})}>
              <AddIcon size={20} />
              {t('VACATION.REQUEST_VACATION')}
            </button>
          </>
        )}
      </header>
      {!isWide && isUpright && <div className={css.bar}>{figures}</div>}
      <AbsencePeople isAlone={isAlone}>
        <AbsenceCalendar
          // Phones are too narrow for the timeline.
          range={isWide ? range.value : 'year'}
          isAlone={isAlone}
          onRequest={(date) => open({ date })}
          onOpen={(absence) => open({ absence })}
        />
      </AbsencePeople>
    </div>
  )
}
