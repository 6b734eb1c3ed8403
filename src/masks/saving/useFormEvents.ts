import { useEffect } from 'react'
import { trackEvent } from '../../core/analytics.ts'
import { NEW_RECORD_ID } from '../../ui/screens/openMask.tsx'
import type { MaskProps } from '../../ui/screens/screens.tsx'

type Subject = 'ProjectTime' | 'EMailTemplate' | 'EMailSignature' | 'TextBuildingBlock'

/** Reports to analytics when a form opens and after it has saved. The names of the events contain the subject. */
export function useFormEvents(subject: Subject, props: MaskProps): MaskProps {
  const { id, analyticsEntryPoint: entryPoint, onAfterSave } = props
  const isNew = id == null || id === NEW_RECORD_ID
  useEffect(() => trackEvent(isNew ? `Add${subject}` : `Edit${subject}`, { entryPoint }), [subject, isNew, entryPoint])
  return {
    ...props,
    onAfterSave: (record) => {
      trackEvent(`Save${subject}`, { entryPoint })
      onAfterSave?.(record)
    },
  }
}
