import { use } from 'react'
import { AttachmentsContext } from '../../../data/files.tsx'
import { useT } from '../../../i18n/texts.ts'
import { StoredFiles } from '../../../masks/files/StoredFiles.tsx'
import { withMaskLock } from '../../../masks/frame/withMaskLock.tsx'
import { BaseActionButton } from '../../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../../ui/buttons/IconButtonWithTooltip.tsx'
import { RemoveButton } from '../../../ui/buttons/iconButtons.tsx'
import { chooseFiles } from '../../../ui/files/chooseFiles.ts'
import { useConfirmDelete } from '../../../ui/layers/deleteDialog.ts'
import { AddIcon } from '../../../ui/look/icons.tsx'
import { ComingPart } from '../../../ui/waiting/Coming.tsx'
import css from './ReceiptSection.module.css'

interface Props {
  className: string
  disabled?: boolean
}

/** Shows the supplier's receipts, one file at a time. Without a receipt there is only a line to add one. */
export const ReceiptSection = withMaskLock(({ className, disabled }: Props) => {
  const t = useT()
  const confirmDelete = useConfirmDelete()
  const state = use(AttachmentsContext)!
  const { fileList, temporaryFileUploads, currentUploadingFiles, uploadFiles, markFilesToDelete } = state
  // New uploads come first.
  const receipts = temporaryFileUploads.length ? fileList.toReversed() : fileList
  const add = () => chooseFiles((chosen) => void uploadFiles(chosen))
  const remove = async (id: number | string) => {
    const isSure = await confirmDelete({
      title: t('ALERTS.BTN_DELETE'),
      description: t('ALERTS.DELETE.RECEIPT'),
    })
    if (isSure) markFilesToDelete([id])
  }
  if (!fileList.length && !currentUploadingFiles)
    return (
      !disabled && (
        <section className={css.empty} aria-label={t('MASK.RECEIPT')}>
          <b>{t('MASK.RECEIPT')}</b>
          <BaseActionButton title={t('FILE.createFrom.upload')} onClick={add} />
        </section>
      )
    )
  return (
    <section className={`${css.receipt} ${className}`} aria-label={t('MASK.RECEIPT')}>
      {currentUploadingFiles ? (
        <ComingPart />
      ) : (
        <StoredFiles
          files={receipts}
          title={t('MASK.RECEIPT')}
          tools={({ id }) =>
            !disabled && (
              <>
                <IconButtonWithTooltip
                  icon={<AddIcon size={20} />}
                  tooltip={t('FILE.createFrom.upload')}
                  onClick={add}
                />
                <RemoveButton onClick={() => void remove(id)} />
              </>
            )
          }
        />
      )}
    </section>
  )
})
