import { use } from 'react'
import { useFormContext, useFormState } from 'react-hook-form'
import { AttachmentsContext } from '../../data/files.tsx'
import { useIsLocked } from '../../data/locks.tsx'
import { useT } from '../../i18n/texts.ts'
import { useMask, useMayEdit } from '../mask.tsx'
import { listErrors, SERVER_ERROR } from './formErrors.ts'
import { useIsChanged } from './useIsDirty.ts'
import { useIsOvertaken, useIsSaving } from './useRecordEditor.ts'

/** The state of the surrounding form for its save buttons. */
export function useSubmitState() {
  const t = useT()
  const { control } = useFormContext()
  const { isSubmitted, errors } = useFormState({ control })
  const isSaving = useIsSaving()
  const isOvertaken = useIsOvertaken()
  const attachments = use(AttachmentsContext)
  const isLocked = useIsLocked()
  const { wip } = useMask()
  const mayEdit = useMayEdit()
  const isUploading = !!attachments?.currentUploadingFiles
  const isPrevented = isLocked || wip || !mayEdit || isUploading
  return {
    isSaving,
    isSubmitted,
    mayEdit,
    /** Why the user cannot save, unless the form already shows it. */
    obstacle: mayEdit ? (isUploading ? t('MASK.STILL_LOADING') : undefined) : t('RIGHTS.MISSING'),
    /** Nothing can be saved at the moment. */
    isBlocked: isSaving || isPrevented,
    /** As `isBlocked`, but a save can follow a running one that lacks the latest changes. */
    isSubmitBlocked: (isSaving && !isOvertaken) || isPrevented,
    /** Errors of the server do not count, because the user can try again. */
    hasErrors: listErrors(errors).some(({ type }) => type !== SERVER_ERROR),
    isChanged: useIsChanged(),
  }
}
