/*
 * Hands the cells of the booking table what the grid does not pass to them: the actions for
 * opening and choosing, the key of the empty row, and the lock.
 */
import { createContext } from 'react'
import { useRequired } from '../../../lib/useRequired.ts'
import type { BookingActions } from './useBookings.ts'

interface BookingsBag extends Pick<BookingActions, 'choose' | 'open'> {
  /** The key of the empty row at the end. */
  newKey: string
  /**
   * Turns off the pickers in the cells.
   */
  disabled: boolean
}

export const BookingsContext = createContext<BookingsBag | undefined>(undefined)

export const useBookingsContext = () => useRequired(BookingsContext, 'Bookings must stand within their section.')
