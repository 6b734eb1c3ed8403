import { use } from 'react'
import { useFormContext, useFormState } from 'react-hook-form'
import { AttachmentsContext } from '../../data/files.tsx'
import { useIsLocked } from '../../data/locks.tsx'
import { useMask, useMayEdit } from '../mask.tsx'
import { listErrors, SERVER_ERROR } from './formErrors.ts'
import { useIsChanged } from './useIsDirty.ts'
import { useIsOvertaken, useIsSaving } from './useRecordEditor.ts'

/** The state of the surrounding form for its save buttons. */
export function useSubmitState() {
  const { control } = useFormContext()
  const { isSubmitted, errors } = useFormState({ control })
  const isSaving = useIsSaving()
  const isOvertaken = useIsOvertaken()
  const attachments = use(AttachmentsContext)
  const isLocked = useIsLocked()
  const { wip } = useMask()
  const mayEdit = useMayEdit()
  const isPrevented = isLocked || wip || !mayEdit || !!attachments?.currentUploadingFiles
  return {
    isSaving,
    isSubmitted,
    mayEdit,
    /** Nothing can be saved at the moment. */
    isBlocked: isSaving || isPrevented,
    /** As `isBlocked`, but a save can follow a running one that lacks the latest changes. */
    isSubmitBlocked: (isSaving && !isOvertaken) || isPrevented,
    /** Errors of the server do not count, because the user can try again. */
    hasErrors: listErrors(errors).some(({ type }) => type !== SERVER_ERROR),
    isChanged: useIsChanged(),
  }
}
