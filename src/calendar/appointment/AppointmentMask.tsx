import { formScreen } from '../../masks/formScreen.tsx'
import { appointmentForm } from './appointmentForm.ts'

export const AppointmentMask = formScreen(() => appointmentForm)
