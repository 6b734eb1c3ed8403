import { DateTime } from 'luxon'
import { use, useEffect, useEffectEvent } from 'react'
import { useBinaryTransfer } from '../../core/binaryTransfer.tsx'
import { notify } from '../../core/notify.ts'
import { AttachmentsContext, type TemporaryFileUpload } from '../../data/files.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import type { AnyRecord } from '../../data/request.ts'
import { useDataMutation } from '../../data/save.ts'
import { t } from '../../i18n/texts.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { attachment } from '../../masks/files/attachments.tsx'
import { useMask } from '../../masks/mask.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { useProcessMailTemplate } from '../templater/processTemplate.ts'
import { readParams } from './params.ts'

/** Stored files to copy into a new mail. The types are the server's. */
export interface FilesToCopy {
  type: 'E_MAIL_ATTACHEMENT' | 'DOCUMENT' | 'LETTER'
  ids: readonly (number | string)[]
}

const toUpload = (file: Partial<TemporaryFileUpload> & Pick<TemporaryFileUpload, 'id' | 'fileName'>) => ({
  type: '',
  isGiven: true,
  date: DateTime.now().toISO(),
  ...file,
})

/** Attaches copies of existing files to a mail. The mail cannot be sent until they are complete. */
function useEmailFiles() {
  const { takeFiles, markFilesToDelete, temporaryFileUploads } = use(AttachmentsContext)!
  const uploads = useLatest(temporaryFileUploads)
  const processTemplate = useProcessMailTemplate()
  const read = useReadRecords()
  const [copyFile] = useDataMutation({
    untyped: true,
    entity: 'tempFile',
    responseData: { id: null, fileName: null, fileInfos: { ...attachment.fileInfos, fileEntityFilename: null } },
    wrapInput: false,
  })

  const take = (copying: Promise<TemporaryFileUpload[]>, place?: 'first') =>
    takeFiles(copying, place).catch((error: unknown) => {
      console.error('Files could not be copied for an e-mail.', error)
      notify({ text: t('EMAIL.FILES_NOT_COPIED'), variant: 'error', autoHideDuration: null })
    })
  const copy = async (type: FilesToCopy['type'], id: number | string) => {
    const { saved, failed } = await copyFile({ type, id: String(id) })
    if (failed) throw failed.error
    return toUpload({
      ...(saved as TemporaryFileUpload),
      fileName: saved.fileInfos?.fileEntityFilename ?? saved.fileName,
    })
  }
  return {
    copyFiles: ({ type, ids }: FilesToCopy) => take(Promise.all(ids.map((id) => copy(type, id)))),
    /** Replaces the files of the previous template. Files that the user has added stay. */
    takeTemplateFiles: async ({ id, attachmentList }: AnyRecord) => {
      markFilesToDelete(uploads.current.flatMap((file) => (file.isFromTemplate ? [file.id] : [])))
      if (!attachmentList?.length) return
      const data = { id: null, attachmentList: [{ fileName: null, fileInfos: attachment.fileInfos }] } as const
      const copying = Promise.all([
        processTemplate({ templateId: id, createTemplateAttachments: true }),
        // The copies have no addresses, so the user sees and downloads the originals.
        read({ untyped: true, entity: 'eMailTemplate', data, filter: [{ id: { $eq: id } }] }, 1).catch(() => []),
      ])
      await take(
        copying.then(([{ files }, [template]]) =>
          files.map(({ id, name, size }) => {
            const original = template?.attachmentList?.find(({ fileName }: AnyRecord) => fileName === name)
            const fileInfos = { ...original?.fileInfos, fileSize: size }
            return toUpload({ id, fileName: name, fileInfos, isFromTemplate: true })
          }),
        ),
        'first',
      )
    },
  }
}

export const useTemplateFiles = () => useEmailFiles().takeTemplateFiles

/** Attaches the files that were passed to a new mail. The files of its template are added with the template. */
export function useFirstFiles() {
  const { isCreateMode, data = {}, params } = useMask()
  const { takeFiles, uploadFiles } = use(AttachmentsContext)!
  const { copyFiles } = useEmailFiles()
  const { transferData, setTransferData } = useBinaryTransfer()
  const { confirm } = useDialogs()

  const begin = useEffectEvent(async () => {
    const { files } = readParams(params)
    if (files.length) void takeFiles(Promise.resolve(files.map(toUpload)))
    if (params.basedon === 'transfer') {
      if (transferData?.length) void uploadFiles(transferData)
      else console.warn('No files were found in the BinaryTransfer')
      setTransferData(undefined)
    }
    const { filesToCopy } = data
    if (!filesToCopy?.ids.length) return
    const isWanted =
      filesToCopy.type === 'E_MAIL_ATTACHEMENT' ||
      (await confirm({ title: t('ALERTS.HINT'), description: t('ALERTS.COPY_ATTACHMENTS'), confirmFocused: true }))
    if (isWanted) void copyFiles(filesToCopy)
  })
  useEffect(() => {
    if (isCreateMode) void begin()
  }, [isCreateMode])
}
