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
  // Errors of the server do not count, because the user can try again.
  const errors = listErrors(useFormState({ control }).errors).filter(({ type }) => type !== SERVER_ERROR)
  const isSaving = useIsSaving()
  const isOvertaken = useIsOvertaken()
  const attachments = use(AttachmentsContext)
  const isLocked = useIsLocked()
  const { wip } = useMask()
  const mayEdit = useMayEdit()
  const isUploading = !!attachments?.currentUploadingFiles
  const isPrevented = isLocked || wip || !mayEdit || isUploading
  const obstacle = () => {
    if (!mayEdit) return t('RIGHTS.MISSING')
    if (isUploading) return t('MASK.STILL_LOADING')
    return errors.length ? t('ERROR.SUBFIELDERROR', { count: errors.length }) : undefined
  }
  return {
    isSaving,
    isUploading,
    mayEdit,
    /** Why the user cannot save. */
    obstacle: obstacle(),
    /** Nothing can be saved at the moment. */
    isBlocked: isSaving || isPrevented,
    /** As `isBlocked`, but a save can follow a running one that lacks the latest changes. */
    isSubmitBlocked: (isSaving && !isOvertaken) || isPrevented,
    hasErrors: errors.length > 0,
    isChanged: useIsChanged(),
  }
}
