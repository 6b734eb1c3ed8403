import { createContext } from 'react'
import { useRequired } from '../../../lib/useRequired.ts'
import type { BookingActions } from './useBookings.ts'

interface BookingsBag {
  choose: BookingActions['choose']
  /** The row that is no booking yet. */
  newKey: string
  /** Nothing can be changed. */
  disabled: boolean
}

export const BookingsContext = createContext<BookingsBag | undefined>(undefined)

export const useBookingsContext = () => useRequired(BookingsContext, 'Bookings must stand within their section.')
