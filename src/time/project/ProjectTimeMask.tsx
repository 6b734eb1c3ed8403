import { EntityForm } from '../../masks/EntityForm.tsx'
import { useFormEvents } from '../../masks/saving/useFormEvents.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { useProjectTimeForm } from './projectTimeForm.ts'

/** The form for hours worked for a customer or project. */
export const ProjectTimeMask = (props: MaskProps) => (
  <EntityForm {...useFormEvents('ProjectTime', props)} entity="timeTracking" form={useProjectTimeForm()} />
)
