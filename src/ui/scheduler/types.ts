import type { DateTime } from 'luxon'
import type { ReactNode } from 'react'

/**
 * How the days are laid out: everybody in one place, or each in columns or a row of his own. A day has a scale of
 * hours; a week and a month list what happens on each day.
 */
export type Arrangement = 'day' | 'dayByColumns' | DayArrangement
export type DayArrangement = 'week' | 'weekByColumns' | 'weekByRows' | 'month' | 'monthByColumns' | 'monthByRows'

/** Something that happens at some time, drawn as a card. */
export interface SchedulerEvent {
  id: string
  start: DateTime
  /** The first moment after it: a whole-day event ends where the next day begins. */
  end: DateTime
  isWholeDay: boolean
  /** In whose row or column it stands; it cannot be dragged out of there. */
  personId: string
  /** May be moved and made longer or shorter. */
  isMovable: boolean
}

export interface Period {
  start: DateTime
  /** The first moment after it. */
  end: DateTime
}

export interface DrawnPeriod extends Period {
  /** Drawn on days, not on a scale of hours. */
  isOnDays: boolean
  /** In whose row or column, where there are some. */
  personId?: string
}

export interface SchedulerProps<E extends SchedulerEvent, A = Arrangement> {
  arrangement: A
  /** The days that are shown, up to the first that is not; the weeks of a month are whole. */
  from: DateTime
  to: DateTime
  hidesWeekend: boolean
  /** Days without work, besides the weekends: 2026-12-25. */
  freeDays: readonly string[]
  /** The hours of work: 08:00 to 17:00. */
  workDay: { start: string; end: string }
  /** In the order in which a day lists them. */
  events: readonly E[]
  /** Must stay the same function for as long as cards look the same. */
  renderEvent: (event: E) => ReactNode
  /** A button of its own on a card, beside what opens it. Must stay the same function, too. */
  renderButton?: (event: E) => ReactNode
  people: readonly { id: string }[]
  renderPerson: (personId: string) => ReactNode
  /** Answers whether it was taken; a refused move is put back. */
  onMove: (event: E, to: Period) => Promise<boolean>
  onOpen: (event: E) => void
  /** Somebody wants to see the events of a day for which there was no room. */
  onOpenMore: (events: readonly E[], element: HTMLElement) => void
  /** The pointer has come to an event, or left it. */
  onHover: (event: E | undefined, element: HTMLElement) => void
  /** Somebody has clicked on free space, or drawn a period there. Absent: nothing can be drawn. */
  onDraw?: (period: DrawnPeriod) => void
  /** What stands in the hours that are being drawn, where they become no appointment. */
  drawnTitle?: string
}
