import { DateTime } from 'luxon'
import { useMemo, useState } from 'react'
import { type Absence, useSicknesses, useVacations } from '../../data/absences.ts'
import { together } from '../../data/answers.ts'
import { usePublicHolidays } from '../../data/publicHolidays.ts'
import { useT } from '../../i18n/texts.ts'
import { PeopleFrame } from '../../pickers/people/PeopleFrame.tsx'
import { usePeopleChoice, useShownPeople } from '../../pickers/people/shownPeople.ts'
import { PeriodSwitcher } from '../../ui/fields/PeriodSwitcher.tsx'
import { SelectionFilterFooter } from '../../ui/lists/SelectionFilterFooter.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { LoadingLine } from '../../ui/waiting/Spinner.tsx'
import css from './AbsenceCalendar.module.css'
import { AbsenceTimeline } from './AbsenceTimeline.tsx'
import { AbsenceYear } from './AbsenceYear.tsx'
import { useAbsenceKindFilter } from './absenceKinds.ts'

interface Props {
  /** Two months with a row for each person, or one year for all together. */
  range: 'month' | 'year'
  /** Whether the user may not see colleagues. */
  isAlone: boolean
  /** Called with the free day that the user has clicked, or without a day. */
  onRequest: (day?: string) => void
  /** Called when the user clicks one of their own absences. */
  onOpen: (absence: Absence) => void
}

export function AbsenceCalendar({ range, isAlone, onRequest, onOpen }: Props) {
  const t = useT()
  const [month, setMonth] = useState<DateTime>(() => DateTime.now().startOf('month'))
  const { userIds, focusedUserIds } = usePeopleChoice()
  const people = useShownPeople(focusedUserIds.length ? focusedUserIds : userIds)
  const { choice, isShown } = useAbsenceKindFilter()

  const from = month.startOf(range)
  const to = range === 'year' ? from.plus({ years: 1 }) : from.plus({ months: 2 })
  const holidays = usePublicHolidays({ from, to: to.minus({ days: 1 }) })
  const ids = people.map(({ id }) => id)
  const wanted = { from, to, userIds: ids, skip: !ids.length }
  const { vacations, ...vacationAnswer } = useVacations(wanted)
  const { sicknesses, ...sicknessAnswer } = useSicknesses(wanted)
  const { pending, failed, refetch } = together(vacationAnswer, sicknessAnswer)
  // While the server has not answered, the data still hold the previous people's absences.
  const isMeant = (absence: Absence) => ids.includes(absence.user.id) && isShown(absence)
  const absences = useMemo(() => [...vacations, ...sicknesses], [vacations, sicknesses]).filter(isMeant)
  return (
    <PeopleFrame
      // The timeline has its own list of people.
      hidesSidebar={range === 'month' || isAlone}
      hidesPeople={isAlone}
      head={
        <div className={css.bar}>
          <PeriodSwitcher initialTime={month} timeUnit={range} onChange={setMonth} />
          {pending && <LoadingLine className={css.loading} />}
        </div>
      }
      footer={<SelectionFilterFooter title={t('COMMON.VACATION_KIND')} {...choice} />}
      createLabel={t('VACATION.REQUEST_VACATION')}
      onCreate={() => onRequest()}
    >
      {/* Without this message, a failed request would look as if all were present. */}
      {failed && <FailedAlert onTryAgain={() => void refetch()} />}
      {range === 'year' ? (
        // Another year begins at its top.
        <AbsenceYear key={from.year} year={from.year} absences={absences} isOfOne={people.length === 1} />
      ) : (
        <AbsenceTimeline
          from={from}
          to={to}
          people={people}
          absences={absences}
          holidays={holidays}
          isAlone={isAlone}
          onRequest={onRequest}
          onOpen={onOpen}
        />
      )}
    </PeopleFrame>
  )
}
