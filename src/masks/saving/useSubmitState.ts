import { use } from 'react'
import { useFormContext, useFormState } from 'react-hook-form'
import { AttachmentsContext } from '../../data/files.tsx'
import { useIsLocked } from '../../data/locks.tsx'
import { useMask, useMayEdit } from '../mask.tsx'
import { listErrors, SERVER_ERROR } from './formErrors.ts'
import { useIsChanged } from './useIsDirty.ts'
import { useIsSaving } from './useRecordEditor.ts'

/** What a button that saves the form around has to know. */
export function useSubmitState() {
  const { control } = useFormContext()
  const { isSubmitted, errors } = useFormState({ control })
  const isSaving = useIsSaving()
  const attachments = use(AttachmentsContext)
  const isLocked = useIsLocked()
  const { wip } = useMask()
  const mayEdit = useMayEdit()
  return {
    isSaving,
    isSubmitted,
    mayEdit,
    /** Nothing can be saved now, whatever it is. */
    isBlocked: isSaving || isLocked || wip || !mayEdit || !!attachments?.currentUploadingFiles,
    /** The server's own errors keep nobody from trying again. */
    hasErrors: listErrors(errors).some(({ type }) => type !== SERVER_ERROR),
    isChanged: useIsChanged(),
  }
}
