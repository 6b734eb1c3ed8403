/*
 * Draws the icons for the ranges and group modes of the calendar. Ranges share one calendar sheet
 * and differ in the sign on it, while group modes show how the blocks are arranged.
 */
import { ColumnsIcon, drawing } from '../../ui/look/icons.tsx'
import type { CalendarRange, GroupMode } from './calendarAddress.ts'

/**
 * Signs must fit between the line at y = 9 and the lower edge at y = 21; those below span 11.5 to
 * 18.5.
 */
const sheet = [
  'M5 4h14a2 2 0 0 1 2 2v13a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2z',
  'M3 9h18',
  'M8 2v4',
  'M16 2v4',
]
/** A calendar sheet with a symbol. */
const leaf = (sign: string) =>
  drawing({ width: 24, height: 24, color: 'var(--iconColor, currentColor)', paths: [...sheet, sign] })

/**
 * The type check fails if a range has no icon, so a new range needs one here.
 */
export const rangeIcons = {
  agenda: leaf('m9 18.5 3-7 3 7M10 16.5h4'),
  day: leaf('M10.5 13l2-1.5v7'),
  'week-5': leaf('M14.5 11.5h-4v3c3-1 4.5 0 4.5 1.7 0 2-3 3-5 1.6'),
  'week-7': leaf('M9.5 11.5h5l-3 7'),
  month: leaf('M9 18.5v-7l3 4 3-4v7'),
} satisfies Record<CalendarRange, unknown>

const bars = (...paths: string[]) => drawing({ width: 24, height: 24, color: 'var(--iconColor, currentColor)', paths })

export const groupModeIcons = {
  grouped: bars('M3 4h4v4H3zM10 4h4v4h-4zM17 4h4v4h-4z', 'M3 11h18v3H3z', 'M3 17h8v3H3zM14 17h7v3h-7z'),
  horizontal: ColumnsIcon,
  vertical: bars('M3 4h18v4H3z', 'M3 10h18v4H3z', 'M3 16h18v4H3z'),
} satisfies Record<GroupMode, unknown>
