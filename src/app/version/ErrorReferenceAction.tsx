import type { ReactNode } from 'react'
import { CopyErrorReferenceAction } from '../../ui/waiting/CopyErrorReferenceAction.tsx'
import { useErrorReference } from './useErrorReference.ts'

/** Stands in a message about an error: from its report on it offers the number for support. */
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
