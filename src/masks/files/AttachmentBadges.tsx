import MenuItem from '@mui/material/MenuItem'
import { use, useState } from 'react'
import { type Attachment, AttachmentsContext } from '../../data/files.tsx'
import { useT } from '../../i18n/texts.ts'
import { splitFileName } from '../../lib/files.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { FileFrame } from '../../ui/files/FileFrame.tsx'
import { FileTypeIcon } from '../../ui/files/FileTypeIcon.tsx'
import { BareDialog } from '../../ui/layers/Dialog.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { Menu } from '../../ui/layers/Menu.tsx'
import { ChevronDownIcon } from '../../ui/look/icons.tsx'
import text from '../../ui/look/text.module.css'
import { Spinner } from '../../ui/waiting/Spinner.tsx'
import { type DocumentSource, useConvertToDocument } from '../frame/useConvertToDocument.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import css from './AttachmentBadges.module.css'
import { useShownAttachment } from './attachments.tsx'

interface Props {
  disabled?: boolean
  /** Shows only the first files and a button for the others. */
  truncate?: { after: number; onMoreClick: () => void }
  /** Allows converting stored files into documents. */
  documents?: DocumentSource
}

/** A compact list of a record's files, which can be opened, saved and removed. Shows nothing if there are none. */
export const AttachmentBadges = withMaskLock(function Badges({ disabled, truncate, documents }: Props) {
  const t = useT()
  const confirmDelete = useConfirmDelete()
  const { fileList, temporaryFileUploads, currentUploadingFiles, downloadFiles, markFilesToDelete } =
    use(AttachmentsContext)!
  const [menu, setMenu] = useState<{ file: Attachment; anchor: Element }>()
  const [opened, open] = useState<Attachment>()
  const [busy, setBusy] = useState<readonly Attachment[]>([])
  const convert = useConvertToDocument(documents)
  const isStored = (file?: Attachment) => !temporaryFileUploads.some(({ id }) => id === file?.id)
  const shown = fileList.slice(0, truncate?.after)
  const hidden = fileList.length - shown.length
  if (!fileList.length && !currentUploadingFiles) return null

  const remove = async ({ id }: Attachment) => {
    const isSure = await confirmDelete({
      title: t('DELETE.ATTACHMENT.CONFIRMATION.TITLE'),
      description: t('DELETE.ATTACHMENT.CONFIRMATION.DESCRIPTION'),
    })
    if (isSure) markFilesToDelete([id])
  }
  const choice = (act: (file: Attachment) => unknown) => () => {
    setMenu(undefined)
    if (menu) void act(menu.file)
  }
  const isBusy = !!menu && busy.includes(menu.file)
  const choiceThatTakesTime = (act: (file: Attachment) => Promise<unknown>) =>
    choice(async (file) => {
      setBusy((files) => [...files, file])
      await act(file)
      setBusy((files) => files.filter((other) => other !== file))
    })
  return (
    <ul className={css.badges} aria-label={t('MASK.ATTACHMENTS')}>
      {shown.map((file) => {
        const { name, extension } = splitFileName(file.fileName)
        return (
          <li key={file.id} className={css.badge}>
            <button type="button" className={css.file} title={file.fileName} onClick={() => open(file)}>
              {busy.includes(file) ? <Spinner /> : <FileTypeIcon fileType={extension} />}
              <span className={text.ellipsis}>{name}</span>
            </button>
            <IconButtonWithTooltip
              quiet
              size="small"
              icon={<ChevronDownIcon size={18} />}
              tooltip={`${t('COMMON.MORE_OPTIONS')}: ${file.fileName}`}
              aria-haspopup="menu"
              onClick={({ currentTarget }) => setMenu({ file, anchor: currentTarget })}
            />
          </li>
        )
      })}
      {hidden > 0 && (
        <li>
          <BaseActionButton title={t('COMMON.COUNT_MORE', { count: hidden })} onClick={truncate?.onMoreClick} />
        </li>
      )}
      {currentUploadingFiles > 0 && (
        <li>
          <Spinner />
        </li>
      )}
      <Menu open={!!menu} anchorEl={menu?.anchor} onClose={() => setMenu(undefined)}>
        <MenuItem onClick={choice(open)}>{t('ATTACHMENTS.OPEN')}</MenuItem>
        <MenuItem
          disabled={isBusy || !menu?.file.fileInfos?.downloadUrl}
          onClick={choiceThatTakesTime(({ id }) => downloadFiles([id]))}
        >
          {t('INPUTS.DOWNLOAD')}
        </MenuItem>
        {!disabled && <MenuItem onClick={choice(remove)}>{t('ATTACHMENTS.REMOVE')}</MenuItem>}
        {documents && isStored(menu?.file) && (
          <MenuItem disabled={isBusy} onClick={choiceThatTakesTime(convert)}>
            {t('MASK.CONVERT_TO_DOCUMENT')}
          </MenuItem>
        )}
      </Menu>
      {opened && <OpenedFile file={opened} onClose={() => open(undefined)} />}
    </ul>
  )
})

function OpenedFile({ file, onClose }: { file: Attachment; onClose: () => void }) {
  return (
    <BareDialog fullScreen open onClose={onClose} slotProps={{ paper: { 'aria-label': file.fileName } }}>
      <FileFrame canFillScreen={false} file={useShownAttachment(file)!} before={<CloseButton onClick={onClose} />} />
    </BareDialog>
  )
}
