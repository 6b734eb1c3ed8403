import { EntityForm } from '../../masks/EntityForm.tsx'
import type { MaskProps } from '../../ui/screens.tsx'
import { appointmentForm } from './appointmentForm.ts'

export const AppointmentMask = (props: MaskProps) => <EntityForm form={appointmentForm} {...props} />
