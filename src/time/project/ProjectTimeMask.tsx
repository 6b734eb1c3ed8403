import { useEffect } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import { EntityForm } from '../../masks/EntityForm.tsx'
import { NEW_RECORD_ID } from '../../ui/openMask.tsx'
import type { MaskProps } from '../../ui/screens.tsx'
import { useProjectTimeForm } from './projectTimeForm.ts'

/** The form of hours that somebody has worked for a customer or a project. */
export function ProjectTimeMask({ analyticsEntryPoint: entryPoint, onAfterSave, ...props }: MaskProps) {
  const isNew = props.id == null || props.id === NEW_RECORD_ID
  useEffect(() => trackEvent(isNew ? 'AddProjectTime' : 'EditProjectTime', { entryPoint }), [isNew, entryPoint])
  return (
    <EntityForm
      {...props}
      entity="timeTracking"
      form={useProjectTimeForm()}
      onAfterSave={(record) => {
        trackEvent('SaveProjectTime', { entryPoint })
        onAfterSave?.(record)
      }}
    />
  )
}
