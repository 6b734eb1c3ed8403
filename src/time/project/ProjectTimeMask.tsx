import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { useFormEvents } from '../../masks/saving/useFormEvents.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { useProjectTimeForm } from './projectTimeForm.ts'

/** The form for hours worked for a customer or project. */
export const ProjectTimeMask = (props: MaskProps) => (
  <DefinedMask {...useFormEvents('ProjectTime', props)} entity="timeTracking" form={useProjectTimeForm()} />
)
