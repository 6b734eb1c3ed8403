import { use } from 'react'
import { useOpenEntryState } from '../../ui/fields/openEntry.ts'
import { useMask } from '../mask.tsx'
import { DraftDirtyContext } from '../saving/useIsDirty.ts'
import { useSubmitState } from '../saving/useSubmitState.ts'
import { MaskSaveButton, type SaveButtonProps } from './MaskSaveButton.tsx'

interface SubmitButtonProps extends SaveButtonProps {}

/**
 * A new record can be submitted before it is valid, which shows the missing fields. Existing records and drafts need
 * a valid change first.
 */
export function MaskSubmitButton({ disabled, ...button }: SubmitButtonProps) {
  const { isCreateMode } = useMask()
  const isNew = use(DraftDirtyContext) === undefined && isCreateMode
  const { isSaving, isUploading, isSubmitBlocked, obstacle, hasErrors, isChanged } = useSubmitState()
  // The save waits for a choice that is on its way, which can also mend an error, or names the field.
  const hasOpenEntry = !!useOpenEntryState()
  return (
    <MaskSaveButton
      data-testid="mask-submit"
      {...button}
      loading={isSaving || isUploading}
      disableReason={obstacle}
      disabled={disabled || isSubmitBlocked || (!isNew && !hasOpenEntry && (hasErrors || !isChanged))}
    />
  )
}
