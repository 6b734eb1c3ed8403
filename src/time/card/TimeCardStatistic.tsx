import { DateTime } from 'luxon'
import { useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react'
import { useUser } from '../../core/user.tsx'
import { hasUserRight, UserRight } from '../../data/rights.ts'
import { dayOf, formatDateTime } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { createTable } from '../../tables/grid/table.ts'
import { PreviewArea } from '../../tables/view/PreviewArea.tsx'
import { ComingValue } from '../../ui/waiting/Coming.tsx'
import { usePersonField } from '../PersonField.tsx'
import type { Person } from '../project/projectTimeFields.ts'
import { StatisticPeriodPicker } from '../statistics/StatisticPeriodPicker.tsx'
import { StatisticScreen } from '../statistics/StatisticScreen.tsx'
import { useChosenMonth } from '../statistics/useChosenPeriod.ts'
import { Minutes, Result } from './Minutes.tsx'
import { TimeCardDayDetails } from './TimeCardDayDetails.tsx'
import { TimeCardDayTable } from './TimeCardDayTable.tsx'
import css from './TimeCardStatistic.module.css'
import { useTimeCard } from './timeCard.ts'

const EARLIEST = DateTime.local(1990, 1, 1)

/** The working time of a month by day. The details of the selected day are shown beside the table. */
export function TimeCardStatistic() {
  const user = useUser()
  const mayChoose = [UserRight.Zeitkarte_Alle, UserRight.Zeitkarte_AnsichtEigeneUndZugeordneteMitarbeiter].some(
    (right) => hasUserRight(right, user?.benutzerRechte),
  )
  const { picker, asked } = useChosenMonth()
  const month = picker.value
  const [person, setPerson] = useState<Person>({ id: user?.benutzerCode ?? 0, displayName: user?.displayName ?? '' })
  const { field, isComing } = usePersonField({ person, disabled: !mayChoose, onChange: setPerson })
  const answer = useTimeCard(person.id, asked)
  // While another month or person is loading, the previous card must not appear under the new title.
  const shown = answer.days[0]?.id ?? dayOf(answer.card?.date)
  const isMeant = !isComing && answer.card?.user?.id === person.id && !!shown?.startsWith(month.toFormat('yyyy-MM'))
  const { card, days } = isMeant ? answer : nothing

  const [table] = useState(createTable)
  const { selectedRowIds } = useSyncExternalStore(table.subscribe, () => table.state)
  const day = days.find(({ id }) => selectedRowIds[id])
  const close = () => table.setSelectedRows([])
  const { area, top } = useTopOfRow(day?.id)
  return (
    <StatisticScreen
      answer={answer}
      controls={
        <>
          <StatisticPeriodPicker unit="month" min={EARLIEST} {...picker} />
          {field}
        </>
      }
    >
      <MonthFigures month={month} card={card} />
      <div ref={area} className={css.days} data-open={!!day || undefined}>
        <div className={css.table}>
          <TimeCardDayTable
            table={table}
            days={days}
            pending={!isMeant}
            maxTarget={card?.maxTargetTimeMinutes ?? 0}
            closedUntil={card?.lastInterimBalanceDate}
          />
        </div>
        <PreviewArea
          className={css.details}
          rightArea={
            day && {
              onClose: close,
              content: (
                <>
                  <div className={css.above} style={{ height: top }} />
                  <div className={css.beside}>
                    <TimeCardDayDetails
                      key={`${person.id} ${day.id}`}
                      day={day}
                      days={days}
                      person={person}
                      closedUntil={card?.lastInterimBalanceDate}
                      close={close}
                    />
                  </div>
                </>
              ),
            }
          }
        />
      </div>
    </StatisticScreen>
  )
}

/** The distance of the selected row from the top of the area, so that its details can be shown beside it. */
function useTopOfRow(id: string | undefined) {
  const area = useRef<HTMLDivElement>(null)
  const [top, setTop] = useState(0)
  useLayoutEffect(() => {
    const row = id && area.current!.querySelector('[role=row][aria-selected=true]')
    if (row) setTop(Math.max(0, row.getBoundingClientRect().top - area.current!.getBoundingClientRect().top))
  }, [id])
  return { area, top }
}

const nothing: Partial<ReturnType<typeof useTimeCard>> & { days: [] } = { days: [] }

function MonthFigures({ month, card }: { month: DateTime; card: ReturnType<typeof useTimeCard>['card'] }) {
  const t = useT()
  const [targetMinutes, workedMinutes] = [card?.targetTotalMinutes ?? 0, card?.isNetTotalMinutes ?? 0]
  const halves = [
    {
      title: formatDateTime(month, 'MMMM'),
      isResult: false,
      figures: [
        [t('COMMON.SHOULD'), targetMinutes],
        [t('COMMON.SHOULD_TOTAL'), card?.maxTargetTimeMinutes],
        [t('COMMON.IS'), workedMinutes],
      ],
    },
    {
      title: t('COMMON.BALANCE'),
      isResult: true,
      figures: [
        [formatDateTime(month.minus({ months: 1 }), 'MMM'), card?.timeAccountAtPreviousMonthEnd],
        [formatDateTime(month, 'MMM'), workedMinutes - targetMinutes],
        [t('COMMON.TOTAL'), card?.timeAccountAtMonthEnd],
      ],
    },
  ] as const
  return (
    <div className={css.halves}>
      {halves.map(({ title, isResult, figures }) => (
        <section key={title}>
          <h2>{title}</h2>
          <dl>
            {figures.map(([label, minutes]) => (
              <div key={label}>
                <dt>{label}</dt>
                <dd>
                  {!card ? (
                    <ComingValue width="4rem" />
                  ) : isResult ? (
                    <Result value={minutes} />
                  ) : (
                    <Minutes value={minutes} />
                  )}
                </dd>
              </div>
            ))}
          </dl>
        </section>
      ))}
    </div>
  )
}
