import { createContext, use } from 'react'
import { invariant } from '../../../lib/invariant.ts'
import type { BookingActions } from './useBookings.ts'

interface BookingsBag {
  choose: BookingActions['choose']
  /** Nothing can be changed. */
  disabled: boolean
}

export const BookingsContext = createContext<BookingsBag | undefined>(undefined)

export function useBookingsContext() {
  const bag = use(BookingsContext)
  invariant(bag, 'Bookings must stand within their section.')
  return bag
}
