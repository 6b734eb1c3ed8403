import { useState } from 'react'
import { notify } from '../../core/notify.ts'
import { useUser } from '../../core/user.tsx'
import { useAuthenticatedObjectUrl } from '../../data/fileContent.ts'
import { describeTempFile, useUploadTempFile } from '../../data/files.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { formatDateTime } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsThere } from '../../lib/useIsThere.ts'
import { GuardedClose } from '../../masks/saving/GuardedClose.tsx'
import { useUnsavedChangesGuard } from '../../masks/saving/useUnsavedChangesGuard.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { Dialog, DialogActions } from '../../ui/layers/Dialog.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { useDocumentContext } from '../document/DraftContext.tsx'
import { SignatureCanvas, signatureFile } from './SignatureCanvas.tsx'
import { SignaturePicture } from './SignaturePicture.tsx'
import css from './signature.module.css'
import { usePersonalSignature } from './usePersonalSignature.ts'
import { useSignature } from './useSignature.ts'

interface Props {
  open: boolean
  onClose: () => void
}

/** Signs the open document, or removes its signature. */
export function SignatureDialog({ open, onClose }: Props) {
  const t = useT()
  return (
    <GuardedClose onClose={onClose}>
      {(close) => (
        <Dialog open={open} onClose={close} title={t('COMMON.SIGNATURE')} paperClass={css.dialog}>
          <SignedOrNot onDone={onClose} />
        </Dialog>
      )}
    </GuardedClose>
  )
}

function SignedOrNot({ onDone }: { onDone: () => void }) {
  const { draft } = useDocumentContext()
  // Keeps the content unchanged while the dialog closes.
  const [signature] = useState(useSignature())
  const sign = (signature: AnyRecord | null) => {
    draft?.sign(signature)
    onDone()
  }
  return signature ? (
    <Signed signature={signature} onDelete={() => sign(null)} />
  ) : (
    <Signing onSign={sign} onCancel={onDone} />
  )
}

function Signed({ signature, onDelete }: { signature: AnyRecord; onDelete: () => void }) {
  const t = useT()
  const confirmDelete = useConfirmDelete()
  const askAndDelete = async () => {
    const isMeant = await confirmDelete({
      title: t('COMMON.SIGNATURE_DELETE'),
      description: t('COMMON.SIGNATURE_DELETE_MESSAGE'),
    })
    if (isMeant) onDelete()
  }
  return (
    <>
      <div className={css.sheet} data-theme="light">
        <SignaturePicture signature={signature} />
      </div>
      <DialogActions>
        <BaseActionButton color="error" title={t('ALERTS.BTN_DELETE')} onClick={() => void askAndDelete()} />
      </DialogActions>
    </>
  )
}

interface SigningProps {
  onSign: (signature: AnyRecord) => void
  onCancel: () => void
}

function Signing({ onSign, onCancel }: SigningProps) {
  const t = useT()
  const isThere = useIsThere()
  const upload = useUploadTempFile()
  const user = useUser()
  const { saved, isKnown, keep } = usePersonalSignature()
  const savedPicture = useAuthenticatedObjectUrl(saved?.fileInfos?.downloadUrl)
  const [usesSaved, setUsesSaved] = useState(false)
  const [picture, setPicture] = useState<HTMLCanvasElement | HTMLImageElement>()
  const [sheet, setSheet] = useState(1)
  // Usually the customer signs. Their signature must never become the user's own, nor the other way round.
  const [isUser, setIsUser] = useState(false)
  const [isKept, setKept] = useState<boolean>()
  const [isSending, setSending] = useState(false)
  useUnsavedChangesGuard(!!picture)
  const isKeeping = isUser && (isKept ?? (isKnown && !saved))

  const startAgain = () => {
    setSheet(sheet + 1)
    setPicture(undefined)
    setUsesSaved(false)
    setKept(false)
  }
  const confirm = async () => {
    setSending(true)
    try {
      const file = await signatureFile(picture!, formatDateTime(new Date(), 'dd.MM.yyyy'))
      const uploaded = await upload(file)
      // Ignores the upload if the user has closed the dialog.
      if (!isThere()) return
      onSign(describeTempFile(uploaded, file))
      if (isKeeping) await keep(await signatureFile(picture!))
    } catch (error) {
      notify({
        text: t('ATTACHMENTS.UPLOAD_FAILED', { name: t('COMMON.SIGNATURE') }),
        variant: 'error',
        error: error as Error,
      })
      setSending(false)
    }
  }
  return (
    <>
      <LabeledCheckbox
        fitContent
        className={css.keep}
        label={t('SIGNATURE.BY_USER', { name: user?.displayName })}
        checked={isUser}
        onChange={(event) => {
          setIsUser(event.target.checked)
          if (usesSaved) startAgain()
        }}
      />
      <div className={css.tools}>
        {isUser && (
          <LabeledCheckbox
            fitContent
            className={css.keep}
            label={t('COMMON.SIGNATURE_SAVE')}
            checked={isKeeping}
            onChange={(event) => setKept(event.target.checked)}
          />
        )}
        {isUser && savedPicture && (
          <BaseActionButton
            icon={<img src={savedPicture} width={80} alt="Default Signature" className={css.saved} />}
            title={t('COMMON.USE_SIGNATURE_SAVED')}
            disabled={usesSaved}
            onClick={() => setUsesSaved(true)}
          />
        )}
        <BaseActionButton title={t('ATTACHMENTS.REMOVE')} disabled={!picture} onClick={startAgain} />
      </div>
      <div className={css.sheet} data-theme="light">
        {usesSaved ? (
          <img src={savedPicture!} alt={t('COMMON.SIGNATURE')} onLoad={(event) => setPicture(event.currentTarget)} />
        ) : (
          <SignatureCanvas key={sheet} onSign={setPicture} />
        )}
        <p className={css.guide} aria-hidden>
          {t('COMMON.SIGNATURE')}
        </p>
      </div>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={onCancel} />
        <BaseActionButton title={t('ALERTS.CONFIRM')} disabled={!picture || isSending} onClick={() => void confirm()} />
      </DialogActions>
    </>
  )
}
