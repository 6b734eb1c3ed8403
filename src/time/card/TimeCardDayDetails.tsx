import { CirclePause, CirclePlay, CircleStop } from 'lucide-react'
import { DateTime } from 'luxon'
import { Fragment, type ReactNode, useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { useDeleteAndTell } from '../../data/deleting.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { hasUserRight, UserRight } from '../../data/rights.ts'
import { dayOf, formatDateTime, officeDayOf } from '../../i18n/dates.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { useOneAtATime } from '../../lib/useOneAtATime.ts'
import { useMinute } from '../../lib/useToday.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { keepTyped } from '../../ui/fields/keepTyped.ts'
import { CloseIcon } from '../../ui/look/icons.tsx'
import text from '../../ui/look/text.module.css'
import { Banderole } from '../../ui/waiting/Banderole.tsx'
import type { Person } from '../project/projectTimeFields.ts'
import { type Stamp, useTimeTracker } from '../tracker/useTimeTracker.ts'
import { StampTime } from './StampTime.tsx'
import { nextStampTime, placeOfStamp, possibleStamps } from './stamps.ts'
import css from './TimeCardDayDetails.module.css'
import { type CardDay, type CardStamp, useReadDays } from './timeCard.ts'
import { inTurn } from './useStampEditor.tsx'

interface Props {
  day: CardDay
  /** All days of the month: their stamps limit those of this day. */
  days: readonly CardDay[]
  person: Person
  /** The last day of the closed period. Days up to this date are read-only. */
  closedUntil?: string | null
  close: () => void
}

const icons = {
  start: <CirclePlay color="#67B443" aria-hidden />,
  pause: <CirclePause color="#EEC764" aria-hidden />,
  end: <CircleStop color="#E14E2E" aria-hidden />,
}

const actions: Record<Stamp, { title: TextKey; icon: ReactNode; isPause: boolean }> = {
  start: { title: 'TIME_TRACKER.ADD_TIME', icon: icons.start, isPause: false },
  pause: { title: 'TIME_TRACKER.ADD_BREAK_TIME', icon: icons.pause, isPause: true },
  resume: { title: 'TIME_TRACKER.END_BREAK_TIME', icon: icons.start, isPause: true },
  stop: { title: 'TIME_TRACKER.END_TIME', icon: icons.end, isPause: false },
}

/** The stamps of a day, which the user can correct and complete. */
export function TimeCardDayDetails({ day, days, person, closedUntil, close }: Props) {
  const t = useT()
  const { isClosed, mayEdit, mayEditPauses, objection } = useDayRights(day, person, closedUntil)
  const today = officeDayOf(DateTime.fromMillis(useMinute())).toISODate()!
  const possible = possibleStamps(day, today)
  const stamps = day.blocks.flat()
  const { remove, readNewest, reload } = useStampsOfDay(stamps, person, day.id)
  const tracker = useTimeTracker('TimeCard')
  /** The times that the program has given to new stamps, until the user corrects them. */
  const [proposed, setProposed] = useState<readonly number[]>([])

  const add = useOneAtATime(async (stamp: Stamp) => {
    // The card may still be reloading. Without an answer, the new stamp cannot be stored either, and a message says so.
    const newest = (await readNewest()) ?? day
    // The user has stamped on another device, and the card does not show it yet.
    if (!possibleStamps(newest, today).includes(stamp)) return reload()
    const at = nextStampTime(stamp, DateTime.fromISO(day.id), newest.blocks.flat(), DateTime.now())
    if (!at) return
    setProposed((times) => [...times, +at])
    await tracker.stamp(stamp, at, person.id)
  })
  const field = (stamp: CardStamp, label: TextKey, isPause = false) => {
    const disabled = isPause ? !mayEditPauses : !mayEdit
    return (
      <Fragment key={stamp.id}>
        <StampTime
          stamp={stamp}
          label={t(label)}
          day={day.id}
          isProposed={proposed.includes(+stamp.at)}
          place={placeOfStamp(stamp, days)}
          person={person}
          disabled={disabled}
        />
        {/* Only the last stamp can be removed, because later ones depend on it. */}
        {stamp === stamps.at(-1) && !disabled && (
          <IconButtonWithTooltip
            quiet
            size="small"
            icon={<CloseIcon size={20} />}
            tooltip={t('MASK.REMOVE')}
            onClick={() => void remove(stamp)}
          />
        )}
      </Fragment>
    )
  }
  return (
    <div className={css.panel}>
      <Banderole visible={isClosed} text={t('STATISTIC.TIMECARD.ARCHIVED')} />
      <header className={css.head}>
        <CloseButton size="large" onClick={close} />
        <h2 className={text.heading4}>{t('STATISTIC.TIMECARD.WORKINGHOURS')}</h2>
        <span className={text.second}>{formatDateTime(day.id, 'dd.MM.yyyy')}</span>
      </header>
      {day.blocks.map((block) => (
        <ul key={block[0]?.id} className={css.block}>
          {block.map((stamp, index) => {
            const next = block[index + 1]
            if (stamp.kind === 'MANUELL')
              return (
                <li key={stamp.id}>
                  {icons.start}
                  {field(stamp, 'INPUTS.START')}
                </li>
              )
            if (stamp.kind === 'TAG_BEENDET')
              return (
                <li key={stamp.id}>
                  {icons.end}
                  {field(stamp, 'INPUTS.END')}
                </li>
              )
            if (stamp.kind !== 'PAUSENBEGINN') return null
            return (
              <li key={stamp.id}>
                {icons.pause}
                {field(stamp, 'INPUTS.PAUSE', true)}
                {next?.kind === 'PAUSENENDE' && field(next, 'INPUTS.END', true)}
              </li>
            )
          })}
        </ul>
      ))}
      <footer className={css.actions}>
        {possible.map((stamp) => {
          const { title, icon, isPause } = actions[stamp]
          return (
            <BaseActionButton
              key={stamp}
              icon={icon}
              title={t(title)}
              disabled={tracker.isStamping || !(isPause ? mayEditPauses : mayEdit)}
              onClick={({ currentTarget }) => {
                // The time that the user types at once belongs to the new stamp. It takes the focus only if nothing has it.
                keepTyped()
                currentTarget.blur()
                void add(stamp)
              }}
            />
          )
        })}
        {!possible.length && <p>{t('TIME_TRACKER.FUTURE_DAY')}</p>}
        {objection && <p>{t(objection)}</p>}
      </footer>
    </div>
  )
}

/** Separate rights apply to the user's own card and to those of others. Closed months cannot be changed. */
function useDayRights({ id }: CardDay, person: Person, closedUntil: Props['closedUntil']) {
  const user = useUser()
  const holds = (right: UserRight) => hasUserRight(right, user?.benutzerRechte)
  const isOwn = person.id === user?.benutzerCode
  const closed = dayOf(closedUntil)
  const isClosed = !!closed && id <= closed
  const hasRight = holds(isOwn ? UserRight.KommtGehtZeitenAendernEigene : UserRight.KommtGehtZeitenAendernFremde)
  const mayEdit = hasRight && !isClosed
  const objection: TextKey | undefined =
    hasRight || isClosed
      ? undefined
      : isOwn
        ? 'STATISTIC.TIMECARD.NO_EDIT_RIGHTS_OWN_TIME'
        : 'STATISTIC.TIMECARD.NO_EDIT_RIGHTS_OTHER_TIME'
  return { isClosed, mayEdit, mayEditPauses: mayEdit && holds(UserRight.PausenStempeln), objection }
}

function useStampsOfDay(stamps: readonly CardStamp[], person: Person, day: string) {
  const remove = useDeleteAndTell()
  const readDays = useReadDays()
  const readMonth = () => readDays(person.id, DateTime.fromISO(day))
  const readLeft = async () => (await readMonth()).flatMap(({ blocks }) => blocks.flat())
  const { emit } = useEntityEventsContext()
  const reload = () => emit({ type: 'upsert', entity: 'userPresenceTimeInfoItem' })
  return {
    reload,
    /** Reads the day after the corrections that are being sent. Undefined if the server does not answer. */
    readNewest: async () => {
      // A field that the user has just left sends its change in a timeout.
      await new Promise((resolve) => setTimeout(resolve))
      const days = await inTurn(readMonth).catch(() => undefined)
      return days?.find(({ id }) => id === day)
    },
    remove: (stamp: CardStamp) => {
      // Removing only the end of a break would start the break again.
      const before = stamps[stamps.indexOf(stamp) - 1]
      const isBreak = stamp.kind === 'PAUSENENDE' && before?.kind === 'PAUSENBEGINN'
      const ids = isBreak ? [stamp.id, before.id] : [stamp.id]
      return inTurn(async () => {
        const deleted = await remove({ type: 'userPresenceTimeInfoItem', ids, readLeft })
        // The server may have deleted the stamp without an answer.
        if (!deleted.length) reload()
      })
    },
  }
}
