import { Paperclip, Save, SendHorizontal } from 'lucide-react'
import { type ReactNode, use } from 'react'
import { notify } from '../../core/notify.ts'
import { AttachmentsContext } from '../../data/files.tsx'
import { useIsLocked } from '../../data/locks.tsx'
import { useT } from '../../i18n/texts.ts'
import { isDraft, isOnItsWay } from '../../masks/email/EmailStatusBadge.tsx'
import { EmailActionButtons } from '../../masks/email/emailActions.tsx'
import { MaskSaveButton, SUBMIT_KEYS } from '../../masks/frame/MaskSaveButton.tsx'
import { useMask, useMaskRights } from '../../masks/mask.tsx'
import { useSave } from '../../masks/saving/useSaveForm.ts'
import { useSubmitState } from '../../masks/saving/useSubmitState.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { chooseFiles } from '../../ui/files/chooseFiles.ts'
import { useOpenMask } from '../../ui/screens/openMask.tsx'
import css from './EmailTab.module.css'
import { useMustStay, useSendEmail } from './useSendEmail.ts'
import { useWriting } from './writing.tsx'

/**
 * The actions of a mail. A draft can be sent. For sent and received mails there are replies, and their assignment can
 * be changed.
 */
export function EmailHeader({ children }: { children: ReactNode }) {
  const { data = {} } = useMask()
  return isDraft(data) ? <DraftActions /> : <FollowUps>{children}</FollowUps>
}

function FollowUps({ children }: { children: ReactNode }) {
  const { id, data } = useMask()
  return (
    <>
      <EmailActionButtons
        id={id!}
        onOpenMask={useOpenMask()}
        hasRight={useMaskRights().create}
        outbound={data?.kind === 'AUSGEHEND'}
      />
      {children}
    </>
  )
}

function DraftActions() {
  const t = useT()
  const files = use(AttachmentsContext)!
  const attached = files.fileList.length + files.currentUploadingFiles
  const save = useSave()
  const send = useSendEmail()
  const mustStay = useMustStay()
  /** Tells the user, because the list behind the form may hide drafts. */
  const saveDraft = async () => {
    if (await save()) notify({ text: t('EMAIL.DRAFT_SAVED'), variant: 'success' })
  }
  const { isSaving, isSubmitBlocked, mayEdit, obstacle, hasErrors, isChanged } = useSubmitState()
  const { isWriting, isSending } = useWriting()
  const isLocked = useIsLocked()
  const { data = {} } = useMask()
  const disableReason = mayEdit ? undefined : t('RIGHTS.MISSING')
  return (
    <>
      <IconButtonWithTooltip
        size="large"
        icon={
          <span className={css.clip}>
            <Paperclip size={20} strokeWidth={1.75} aria-hidden />
            {/* The files are above the text, which can be out of sight. */}
            {attached > 0 && attached}
          </span>
        }
        tooltip={t('MASK.ATTACHMENTS')}
        aria-label={[t('MASK.ATTACHMENTS'), attached || []].flat().join(': ')}
        disabled={!mayEdit || isLocked || isSending || isOnItsWay(data)}
        disableReason={disableReason}
        onClick={() => chooseFiles((chosen) => void files.uploadFiles(chosen))}
      />
      <IconButtonWithTooltip
        size="large"
        icon={<Save size={20} strokeWidth={1.75} aria-hidden />}
        tooltip={t('MASK.SAVE_AS_DRAFT')}
        disabled={mustStay || !isChanged}
        disableReason={disableReason}
        onClick={() => void saveDraft()}
      />
      <MaskSaveButton
        type="button"
        aria-keyshortcuts={SUBMIT_KEYS}
        label="MASK.SEND"
        Icon={SendHorizontal}
        loading={isSaving}
        // Sending can follow the save of a draft that lacks the latest words.
        disabled={isSubmitBlocked || isWriting || isOnItsWay(data) || hasErrors}
        disableReason={obstacle ?? (isWriting ? t('MASK.STILL_LOADING') : undefined)}
        onClick={() => void send()}
      />
    </>
  )
}
