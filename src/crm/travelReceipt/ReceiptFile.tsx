/*
 * Shows the receipt's file with a button to remove it, or, if there is none, buttons to upload or
 * photograph one. The list of files and the actions on it come from `AttachmentsContext`, so this
 * component holds no state of its own. While an upload runs, a placeholder replaces both views.
 */
import { Camera, Upload } from 'lucide-react'
import { use } from 'react'
import { AttachmentsContext } from '../../data/files.tsx'
import { useT } from '../../i18n/texts.ts'
import { withMaskLock } from '../../masks/frame/withMaskLock.tsx'
import { CameraSource } from '../../masks/pictures/CameraSource.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import { chooseFiles } from '../../ui/files/chooseFiles.ts'
import { FileFrame } from '../../ui/files/FileFrame.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { ComingPart } from '../../ui/waiting/Coming.tsx'
import css from './ReceiptTab.module.css'

/** The scanned receipt. There is at most one. */
export const ReceiptFile = withMaskLock(({ disabled }: { disabled?: boolean }) => {
  const t = useT()
  const confirmDelete = useConfirmDelete()
  // The `!` asserts a provider above this component; without a context value, the destructuring
  // throws.
  const { fileList, currentUploadingFiles, uploadFiles, markFilesToDelete } = use(AttachmentsContext)!
  // An empty list leaves `file` undefined, which selects the empty view below.
  const [file] = fileList
  // Both the file dialog and the camera end here, so they upload in the same way. The promise is
  // not awaited.
  const take = (receipt: File) => void uploadFiles([receipt], true)
  // `file!` holds because the button that calls this is rendered only beside an existing file.
  // Nothing is marked if the user declines.
  const remove = async () => {
    const isSure = await confirmDelete({
      title: t('ALERTS.BTN_DELETE'),
      description: t('DELETE.ATTACHMENT.CONFIRMATION.DESCRIPTION'),
    })
    if (isSure) markFilesToDelete([file!.id])
  }
  // Stands after the hooks, which React needs in the same order on each render. It also hides the
  // buttons, so no second upload can start from here meanwhile.
  if (currentUploadingFiles) return <ComingPart />
  return (
    <section className={css.file} aria-label={t('COMMON.DOCUMENT')}>
      {file ? (
        <FileFrame
          key={file.id}
          file={{
            name: file.fileName,
            url: file.fileInfos?.previewUrl as string,
            mimeType: file.fileInfos?.previewMimeType as string,
            downloadUrl: file.fileInfos?.downloadUrl,
          }}
          after={!disabled && <RemoveButton onClick={() => void remove()} />}
        />
      ) : (
        <div className={css.empty}>
          {t('COMMON.EMPTY')}
          {!disabled && (
            <CameraSource onPhoto={take}>
              {(takePicture) => (
                <>
                  <BaseActionButton
                    icon={<Upload size={20} />}
                    title={t('FILE.createFrom.upload')}
                    onClick={() => chooseFiles(([chosen]) => chosen && take(chosen))}
                  />
                  {takePicture && (
                    <BaseActionButton
                      icon={<Camera size={20} />}
                      title={t('FILE.createFrom.camera')}
                      onClick={takePicture}
                    />
                  )}
                </>
              )}
            </CameraSource>
          )}
        </div>
      )}
    </section>
  )
})
