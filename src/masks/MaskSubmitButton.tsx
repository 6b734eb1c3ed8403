import { use } from 'react'
import { useFormContext, useFormState } from 'react-hook-form'
import { AttachmentsContext } from '../data/files.tsx'
import { useObjectLock } from '../data/locks.tsx'
import { useT } from '../i18n/texts.ts'
import { MaskSaveButton, type SaveButtonProps } from './MaskSaveButton.tsx'
import { useMask, useMayEdit } from './mask.tsx'
import { useIsDirty } from './useIsDirty.ts'
import { SERVER_ERROR } from './useSaveForm.ts'

interface SubmitButtonProps extends SaveButtonProps {
  /** Something outside of the form has changed, too. */
  isDirty?: boolean
}

/** A new record can be submitted before it is valid, and then shows what is missing; an existing one only when something valid has changed. */
export function MaskSubmitButton({ isDirty, disabled, ...button }: SubmitButtonProps) {
  const t = useT()
  const { isEditMode } = useMask()
  const { control } = useFormContext()
  const form = useFormState({ control })
  const hasChanged = useIsDirty()
  const attachments = use(AttachmentsContext)
  const { locked } = useObjectLock()
  const mayEdit = useMayEdit()

  const isUploading = !!attachments?.currentUploadingFiles
  const hasErrors = Object.values(form.errors).some((error) => error?.type !== SERVER_ERROR)
  const isUnchanged = !hasChanged && !attachments?.fileListDirty
  return (
    <MaskSaveButton
      data-testid="mask-submit"
      {...button}
      loading={form.isSubmitting}
      disableReason={mayEdit ? undefined : t('RIGHTS.MISSING')}
      disabled={disabled || locked || !mayEdit || isUploading || (isEditMode && !isDirty && (hasErrors || isUnchanged))}
    />
  )
}
