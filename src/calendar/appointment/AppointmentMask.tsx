/*
 * Builds the appointment mask from `appointmentForm`, handed over as a function.
 */
import { maskOf } from '../../masks/maskOf.tsx'
import { appointmentForm } from './appointmentForm.ts'

export const AppointmentMask = maskOf(() => appointmentForm)
