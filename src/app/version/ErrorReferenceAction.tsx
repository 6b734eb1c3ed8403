import type { ReactNode } from 'react'
import { useErrorReference } from '../../ui/crash/useErrorReference.ts'
import { CopyErrorReferenceAction } from '../../ui/waiting/CopyErrorReferenceAction.tsx'

/** The button in an error message that shows the number of the error report. */
export function ErrorReferenceAction({
  error,
  onClose,
  children,
}: {
  error: Error
  onClose: () => void
  children: ReactNode
}) {
  const reference = useErrorReference(error)
  return reference ? (
    <CopyErrorReferenceAction eventId={reference.id} debugInfoData={reference.details} onClose={onClose} />
  ) : (
    children
  )
}
