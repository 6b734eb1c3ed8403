import { DateTime } from 'luxon'
import { createContext, useCallback, useEffect, useMemo, useState } from 'react'
import type { HttpClient } from '../core/http.ts'
import { notify } from '../core/notify.ts'
import { uploadProblem } from '../core/uploadProblem.ts'
import { useUser } from '../core/user.tsx'
import { useHttpClient } from '../core/userHttp.ts'
import { t } from '../i18n/texts.ts'
import { cleanFileName } from '../lib/files.ts'
import { randomUuid } from '../lib/text.ts'
import { useLatest } from '../lib/useLatest.ts'
import type { EntityType } from '../model/index.ts'
import { useEntityEventsContext } from './events.tsx'
import { fileReplaced } from './fileContent.ts'
import type { LinkedFile } from './tabAddress.ts'
import { onceOnline, upload } from './upload.ts'

/** The kinds of stored files, in the server's spelling. */
export type FileRequestType =
  | 'TicketAnhang'
  | 'EditorDatei'
  | 'ArtikelDokument'
  | 'ArtikelStandardBild'
  | 'Dokument'
  | 'Brief'
  | 'TempDatei'
  | 'WikiInlineImage'
  | 'ErpAnhang'
  | 'LieferscheinSignature'
  | 'ArchivPdf'
  | 'EMailAnhang'
  | 'CrmAnhangTelefonat'
  | 'CrmAnhangNotiz'
  | 'CrmAnhangTermin'
  | 'CrmAnhangAufgabe'
  | 'Besuchsbericht'
  | 'ConvertedFile'
  | 'EmbededAttachement'
  | 'WordLetterTemplate'
  | 'WordDocumentTemplate'
  | 'StammdatenAttachementFileEntity'
  | 'StammdatenAttachementPictureEntity'
  | 'Datei'
  | 'EMailVorlagenAnhang'
  | 'Thumbnail'
  | 'Report'
  | 'SalesOpportunityAttachment'
  | 'CommentInlineImage'

/** An uploaded file that does not belong to a record yet. */
interface TempFile {
  /** The id with which a record takes over the file. */
  generatedObject: string
  downloadUrl?: string
  downloadUrlForPreview?: string
  downloadMimeType?: string
  previewMimeType?: string
}

export interface Attachment {
  id: number | string
  fileName: string
  fileInfos?: {
    fileSize?: number | null
    downloadUrl?: string | null
    fileServiceProviderInfos?: LinkedFile | null
    [more: string]: unknown
  } | null
  /** Null if the user was deleted. */
  user?: { displayName?: string | null } | null
  [more: string]: unknown
}

export interface TemporaryFileUpload extends Attachment {
  id: string
  type: string
  date: string
  /** The file was there when the form opened or was added automatically. Closing the form does not ask about it. */
  isGiven?: boolean
}

/** A file on its way to the server. Files that the server copies itself have no name yet. */
interface Uploading {
  id: string
  name?: string
  /** It has arrived and waits for the others, so that all keep their order. */
  isStored?: boolean
}

export type AttachmentsState = ReturnType<typeof useAttachments>

/** The attachments of the surrounding form; null if it has none. */
export const AttachmentsContext = createContext<AttachmentsState | null>(null)

interface Changes {
  fileIdsToDelete: (number | string)[]
  filesToUpdate: Attachment[]
  temporaryFileUploads: TemporaryFileUpload[]
}
const unchanged: Changes = { fileIdsToDelete: [], filesToUpdate: [], temporaryFileUploads: [] }

/**
 * Manages the attachments of a form. New files are uploaded immediately as temporary files; all other changes wait
 * until the form is saved. `maxAttachmentTotalSize` is in bytes.
 */
export function useAttachments(
  attachments: readonly Attachment[],
  {
    maxAttachmentTotalSize = Number.POSITIVE_INFINITY,
    keepsFileNames = false,
  }: { maxAttachmentTotalSize?: number; keepsFileNames?: boolean } = {},
) {
  const client = useHttpClient()
  const baseUrl = useUser()?.baseUrl ?? ''
  const [changes, setChanges] = useState(unchanged)
  const [uploading, setUploading] = useState<readonly Uploading[]>([])
  // An object URL keeps its file in memory until it is revoked.
  const [localAddresses] = useState(() => new Set<string>())
  useEffect(() => () => localAddresses.forEach((address) => URL.revokeObjectURL(address)), [localAddresses])
  const change = useCallback(
    (next: (before: Changes) => Partial<Changes>) => setChanges((before) => ({ ...before, ...next(before) })),
    [],
  )

  const fileList = useMemo(() => {
    const { fileIdsToDelete, filesToUpdate, temporaryFileUploads } = changes
    const kept = attachments.filter(({ id }) => !has(fileIdsToDelete, id))
    return [...kept.map((file) => filesToUpdate.find(isSame(file)) ?? file), ...temporaryFileUploads]
  }, [attachments, changes])
  const latest = useLatest({ fileList, client, baseUrl, maxAttachmentTotalSize })

  /**
   * Uploads the files within the size limit and shows a message for failed ones. Resolves when all uploads have ended.
   */
  const uploadFiles = useCallback(
    async (given: readonly File[], compressImages = false) => {
      // From now on, a save waits for the files, also while they are compressed.
      const chosen = given.map(({ name }) => ({ id: randomUuid(), name }))
      const release = (ended: readonly Uploading[]) =>
        setUploading((all) => all.filter(({ id }) => !ended.some((one) => one.id === id)))
      setUploading((others) => [...others, ...chosen])
      const files = compressImages ? await Promise.all(given.map(compressImage)) : given
      const { fileList, client, baseUrl, maxAttachmentTotalSize } = latest.current
      let total = fileList.reduce((sum, { fileInfos }) => sum + (fileInfos?.fileSize ?? 0), 0)
      const accepted = files.filter((file) => {
        if (!file.size) {
          notify({ text: t('ATTACHMENTS.UPLOAD_EMPTY', { name: file.name }), variant: 'error' })
          return false
        }
        total += file.size
        if (total < maxAttachmentTotalSize) return true
        notify({ text: t('MASK.ATTACHMENT_MAX_SIZE'), variant: 'error' })
        return false
      })
      const running = chosen.filter((_, index) => accepted.includes(files[index]!))
      release(chosen.filter((one) => !running.includes(one)))
      const uploads = await Promise.all(
        accepted.map(async (file, index): Promise<TemporaryFileUpload[]> => {
          try {
            const { generatedObject } = await onceOnline(() => uploadTempFile(file, client, baseUrl))
            const upload = describeUpload(file, generatedObject)
            localAddresses.add(upload.fileInfos!.downloadUrl!)
            setUploading((all) => all.map((one) => (one === running[index] ? { ...one, isStored: true } : one)))
            return [upload]
          } catch (error) {
            console.error('A file could not be uploaded.', error)
            notify({ text: uploadProblem(error, file.name), variant: 'error' })
            return []
          }
        }),
      )
      release(running)
      const arrived = uploads.flat()
      if (arrived.length)
        change(({ temporaryFileUploads }) => ({
          temporaryFileUploads: [...temporaryFileUploads, ...arrived],
        }))
    },
    [latest, change, localAddresses],
  )

  /** Adds files that the server is copying, `first` above the others. Until then they count as uploading. */
  const takeFiles = useCallback(
    async (copying: Promise<TemporaryFileUpload[]>, place?: 'first') => {
      const copy = { id: randomUuid() }
      setUploading((others) => [...others, copy])
      try {
        const copies = await copying
        change(({ temporaryFileUploads: others }) => ({
          temporaryFileUploads: place === 'first' ? [...copies, ...others] : [...others, ...copies],
        }))
      } finally {
        setUploading((all) => all.filter((one) => one !== copy))
      }
    },
    [change],
  )

  const markFilesToDelete = useCallback(
    (ids: readonly (number | string)[]) =>
      change(({ temporaryFileUploads, filesToUpdate, fileIdsToDelete }) => ({
        temporaryFileUploads: temporaryFileUploads.filter(({ id }) => !has(ids, id)),
        filesToUpdate: filesToUpdate.filter(({ id }) => !has(ids, id)),
        fileIdsToDelete: [
          ...fileIdsToDelete,
          ...ids.filter((id) => !temporaryFileUploads.some(isSame({ id }))).map(numberIfNumeric),
        ],
      })),
    [change],
  )

  const markFilesToUpdate = useCallback(
    (file: Attachment) =>
      change(({ temporaryFileUploads, filesToUpdate }) => {
        const replace = <F extends Attachment>(files: F[]) =>
          files.map((known) => (isSame(file)(known) ? (file as F) : known))
        if (temporaryFileUploads.some(isSame(file))) return { temporaryFileUploads: replace(temporaryFileUploads) }
        if (filesToUpdate.some(isSame(file))) return { filesToUpdate: replace(filesToUpdate) }
        return { filesToUpdate: [...filesToUpdate, file] }
      }),
    [change],
  )

  /** Downloads one file after another: browsers block simultaneous downloads. */
  const downloadFiles = useCallback(
    async (ids: readonly (number | string)[]) => {
      const { fileList, client } = latest.current
      for (const id of ids) {
        const file = fileList.find(isSame({ id }))
        if (!file?.fileInfos?.downloadUrl) continue
        try {
          await downloadFile(file.fileInfos.downloadUrl, file.fileName, client)
        } catch (error) {
          console.error('A file could not be downloaded.', error)
          notify({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error' })
        }
      }
    },
    [latest],
  )

  /** Removes the saved changes. Changes made since the save stay. */
  const resetChanges = () =>
    change((now) => {
      const saved = changes.temporaryFileUploads.map(({ id }) => id)
      const fileIdsToDelete = now.fileIdsToDelete.filter((id) => !changes.fileIdsToDelete.includes(id))
      const filesToUpdate = now.filesToUpdate.filter((file) => !changes.filesToUpdate.includes(file))
      const temporaryFileUploads = now.temporaryFileUploads.filter(({ id }) => !has(saved, id))
      return { fileIdsToDelete, filesToUpdate, temporaryFileUploads }
    })
  const setTemporaryFileUploads = useCallback(
    (temporaryFileUploads: TemporaryFileUpload[]) => change(() => ({ temporaryFileUploads })),
    [change],
  )

  return {
    ...changes,
    fileListDirty:
      // The files of a template, which have no name yet, are no change by the user.
      uploading.some(({ name }) => name) ||
      changes.temporaryFileUploads.some(({ isGiven }) => !isGiven) ||
      changes.filesToUpdate.length > 0 ||
      changes.fileIdsToDelete.length > 0,
    fileList,
    uploading,
    currentUploadingFiles: uploading.length,
    uploadFiles,
    takeFiles,
    downloadFiles,
    markFilesToDelete,
    markFilesToUpdate,
    /** Whether a file can be renamed. New files always can. */
    canRename: (file: Pick<Attachment, 'id'>) => !keepsFileNames || changes.temporaryFileUploads.some(isSame(file)),
    resetChanges,
    setTemporaryFileUploads,
  }
}

/** Uploads a file, which the server keeps until a record takes it over. Rejects when the upload is incomplete. */
async function uploadTempFile(file: File, client: HttpClient, baseUrl: string): Promise<TempFile> {
  const body = new FormData()
  body.append('myFile', file, truncateFileName(cleanFileName(file.name)))
  const request = { url: `${baseUrl}/api/file`, params: { type: 'TempDatei' }, body }
  const stored = await upload<TempFile | undefined>(client, request)
  if (stored?.generatedObject) return stored
  throw new Error('The server gave the uploaded file no id.')
}

/** `uploadTempFile` with the signed-in user's client. */
export function useUploadTempFile() {
  const client = useHttpClient()
  const baseUrl = useUser()?.baseUrl ?? ''
  return useCallback((file: File) => uploadTempFile(file, client, baseUrl), [client, baseUrl])
}

/** Converts an uploaded file to the form in which records describe their files. */
export const describeTempFile = (
  { generatedObject: id, downloadUrlForPreview: previewUrl, ...uploaded }: TempFile,
  { name, size }: File,
) => {
  const { downloadUrl, downloadMimeType, previewMimeType } = uploaded
  const fileInfos = { downloadUrl, downloadMimeType, previewUrl, previewMimeType }
  return { id, fileInfos: { ...fileInfos, fileEntityFilename: name, fileSize: size } }
}

/** What the server creates from a temporary file that no form takes over. */
type Conversion = { tempfileId: string } & (
  | { target: 'FileLink'; fileLinkType: string }
  | { target: 'ArchivPdf'; subObjectTargetType: string; targetCode: number }
)
export function useTempFileConversion() {
  const client = useHttpClient()
  const baseUrl = useUser()?.baseUrl ?? ''
  return (body: Conversion) =>
    client.put({ url: `${baseUrl}/api/file/converttempfile`, body, contentType: 'application/json' })
}

interface StoredFile {
  fileType: FileRequestType
  code: number
  /** The address of its content. */
  address: string
  /** The record that the file belongs to. */
  entity: EntityType
  recordId: number
}

/** Replaces a stored file with an edited one. Rejects when the server refuses it. */
export function useUpdateFile() {
  const client = useHttpClient()
  const baseUrl = useUser()?.baseUrl ?? ''
  const { change } = useEntityEventsContext()
  const update = async (file: File, { fileType, code, address }: StoredFile) => {
    const { generatedObject: sourceTempFileId } = await uploadTempFile(file, client, baseUrl)
    await client.put({ url: `${baseUrl}/api/file/updatefile`, params: { fileType, sourceTempFileId, code } })
    fileReplaced(address)
  }
  return (file: File, stored: StoredFile) =>
    change(update(file, stored), () => ({ type: 'upsert', entity: stored.entity, data: { id: stored.recordId } }))
}

/** Downloads a protected file to the user's disk. */
export async function downloadFile(url: string, fileName: string, client: HttpClient) {
  const { data } = await client.get<Blob>({ url, responseType: 'blob' })
  saveFile(data, fileName)
}

/** Returns a function that downloads a protected file and shows a message if that fails. */
export function useDownload() {
  const client = useHttpClient()
  return (url: string, fileName: string) =>
    downloadFile(url, fileName, client).catch((error: Error) =>
      notify({ text: t('ERROR.COULD_NOT_REACH_SERVICE'), variant: 'error', error }),
    )
}

/** Saves a file that is already in memory. */
export function saveFile(content: Blob, fileName: string) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(content)
  link.download = fileName
  link.click()
  // The browser reads the URL after the click event, so it must stay valid.
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}

const LONGEST_NAME = 100

/** Shortens the name of a file but keeps its extension. */
export function truncateFileName(value: string) {
  if (value.length <= LONGEST_NAME) return value
  const tail = value.slice(Math.max(0, value.lastIndexOf('.')))
  return value.slice(0, Math.max(0, LONGEST_NAME - tail.length)) + tail
}

const isSame =
  ({ id }: Pick<Attachment, 'id'>) =>
  (other: Pick<Attachment, 'id'>) =>
    String(other.id) === String(id)
const has = (ids: readonly (number | string)[], id: number | string) =>
  ids.some((other) => String(other) === String(id))
const numberIfNumeric = (id: number | string) => (/^\d+$/.test(String(id)) ? Number(id) : id)

function describeUpload(file: File, id: string): TemporaryFileUpload {
  const fileName = truncateFileName(cleanFileName(file.name))
  const address = URL.createObjectURL(file)
  return {
    id,
    fileName,
    type: file.type,
    date: DateTime.now().toISO(),
    fileInfos: {
      downloadUrl: address,
      previewUrl: address,
      downloadMimeType: file.type,
      previewMimeType: file.type,
      fileSize: file.size,
      fileEntityFilename: fileName,
    },
  }
}

/** Compresses a photo. A picture that the browser cannot read stays unchanged. */
async function compressImage(file: File): Promise<File> {
  if (!file.type.startsWith('image')) return file
  try {
    const bitmap = await createImageBitmap(file)
    const canvas = new OffscreenCanvas(bitmap.width, bitmap.height)
    canvas.getContext('2d')!.drawImage(bitmap, 0, 0)
    const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.5 })
    return new File([blob], file.name, { type: blob.type })
  } catch {
    return file
  }
}
