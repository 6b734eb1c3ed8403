import type { DateTime } from 'luxon'
import type { ReactNode } from 'react'

/**
 * The layout of the days: all people together, or each person in their own columns or row. A day has a time scale;
 * weeks and months list the events of each day.
 */
export type Arrangement = 'day' | 'dayByColumns' | DayArrangement
export type DayArrangement = 'week' | 'weekByColumns' | 'weekByRows' | 'month' | 'monthByColumns' | 'monthByRows'

/** An event of the calendar, drawn as a card. */
export interface SchedulerEvent {
  id: string
  start: DateTime
  /** The end, exclusive: a whole-day event ends at the start of the next day. */
  end: DateTime
  isWholeDay: boolean
  /** The person in whose row or column the event is. It cannot be dragged to another one. */
  personId: string
  /** Whether the user can move and resize it. */
  isMovable: boolean
}

export interface Period {
  start: DateTime
  /** The end, exclusive. */
  end: DateTime
}

export interface DrawnPeriod extends Period {
  /** Drawn on whole days, not on the time scale. */
  isOnDays: boolean
  /** The person of the row or column, if there is one. */
  personId?: string
}

export interface SchedulerProps<E extends SchedulerEvent, A = Arrangement> {
  arrangement: A
  /** The shown period, `to` exclusive. A month includes complete weeks. */
  from: DateTime
  to: DateTime
  /** The day to which a month with columns or rows of people scrolls: 2026-12-24. */
  shownDay?: string
  /** A new number scrolls to the same day again. */
  choices?: number
  hidesWeekend: boolean
  /** Holidays, without the weekends: 2026-12-25. */
  freeDays: readonly string[]
  /** The working hours: 08:00 to 17:00. */
  workDay: { start: string; end: string }
  /** In the order in which a day lists them. */
  events: readonly E[]
  /**
   * Must be the same function as long as the cards look the same, because a new one redraws all of them. Lists of several
   * days pass the `day` of the card.
   */
  renderEvent: (event: E, day?: DateTime) => ReactNode
  /** Renders an additional button on a card. Must be a stable function, too. */
  renderButton?: (event: E) => ReactNode
  people: readonly { id: string }[]
  renderPerson: (personId: string) => ReactNode
  /** Resolves with whether the change was accepted. Otherwise the event returns to its old position. */
  onMove: (event: E, to: Period) => Promise<boolean>
  onOpen: (event: E) => void
  /** Called when the user wants to see the events that did not fit, or on phones all events of a `day`. */
  onOpenMore: (events: readonly E[], element: HTMLElement, day?: DateTime) => void
  /** Called when the pointer enters an event, and with undefined when it leaves. */
  onHover: (event: E | undefined, element: HTMLElement) => void
  /** Called when the user clicks or draws on free space. Without it, drawing is disabled. */
  onDraw?: (period: DrawnPeriod) => void
  /** The title of the event that is being drawn, if it will not be an appointment. */
  drawnTitle?: string
}

/** The props of a layout. Its `events` already have the new position of an event that the user has just moved. */
export interface ShownProps<E extends SchedulerEvent, A = Arrangement> extends Omit<SchedulerProps<E, A>, 'onMove'> {
  onMove: (event: E, to: Period) => void
}
