import { use, useMemo, useState } from 'react'
import { useUser } from '../../core/user.tsx'
import { type Attachment, AttachmentsContext, type AttachmentsState } from '../../data/files.tsx'
import { formatFileSize } from '../../i18n/numbers.ts'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { renameFile, splitFileName } from '../../lib/files.ts'
import { useLatest } from '../../lib/useLatest.ts'
import type { CellProps, Column, ListCard } from '../../tables/columns.ts'
import cells from '../../tables/grid/cells.module.css'
import { createTable } from '../../tables/grid/table.ts'
import { useTableValue } from '../../tables/grid/useTable.tsx'
import { ActionBar } from '../../tables/view/ActionBar.tsx'
import { CloseButton } from '../../ui/buttons/CloseButton.tsx'
import { RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import { isWindowChange } from '../../ui/fields/fieldEntry.ts'
import { useOpenEntry } from '../../ui/fields/openEntry.ts'
import { chooseFiles } from '../../ui/files/chooseFiles.ts'
import { FileFrame } from '../../ui/files/FileFrame.tsx'
import { useConfirmDelete } from '../../ui/layers/deleteDialog.ts'
import { Layer } from '../../ui/layers/layers.tsx'
import { ResizableArea } from '../../ui/look/ResizableArea.tsx'
import { InlineTable } from '../fields/InlineTable.tsx'
import { withMaskLock } from '../frame/withMaskLock.tsx'
import css from './AttachmentsTab.module.css'
import { useShownAttachment } from './attachments.tsx'
import { Uploads } from './Uploads.tsx'

/** The files of a record. New files are uploaded immediately; all other changes are saved with the form. */
export function AttachmentsTab() {
  const files = use(AttachmentsContext)
  return files && <AttachmentList files={files} />
}

const AttachmentList = withMaskLock(function Files({
  files,
  disabled,
}: {
  files: AttachmentsState
  disabled?: boolean
}) {
  const t = useT()
  const confirmDelete = useConfirmDelete()
  const { displayName } = useUser() ?? {}
  const {
    fileList,
    temporaryFileUploads,
    uploading,
    uploadFiles,
    markFilesToDelete,
    markFilesToUpdate,
    downloadFiles,
  } = files
  const [table] = useState(() => createTable())
  const [width, setWidth] = useState(500)
  const isWide = useIsScreenFrom('md')
  const [selected, setSelected] = useState<Attachment['id'][]>([])
  const [renamed, setRenamed] = useState<Attachment['id']>()
  const shown = selected.length === 1 ? fileList.find(({ id }) => id === selected[0]) : undefined
  const latestRename = useLatest((name: string) => {
    setRenamed(undefined)
    const file = fileList.find(({ id }) => id === renamed)
    const fileName = file && renameFile(file.fileName, name)
    if (fileName && fileName !== file.fileName) markFilesToUpdate({ ...file, fileName })
  })
  const rows = useMemo(
    () =>
      fileList.map((file) => ({
        ...toRow(file),
        // New files have no user yet.
        userName: temporaryFileUploads.some(({ id }) => id === file.id) ? displayName : file.user?.displayName,
        rename: file.id === renamed && ((name: string) => latestRename.current(name)),
      })),
    [fileList, temporaryFileUploads, displayName, renamed, latestRename],
  )
  const add = (chosen: File[]) => void uploadFiles(chosen)

  const remove = async () => {
    const isSure = await confirmDelete({
      title: t('DELETE.ATTACHMENT.CONFIRMATION.TITLE'),
      description: t('DELETE.ATTACHMENT.CONFIRMATION.DESCRIPTION'),
    })
    if (isSure) markFilesToDelete(selected)
    return isSure
  }
  const close = () => table.setSelectedRows([])
  const removeFromList = async () => {
    await remove()
    close()
  }
  /** A file that covers the list stays open if the user keeps it. */
  const removeOpened = async () => {
    if (await remove()) close()
  }
  const shownFile = useShownAttachment(shown)
  const isSelecting = useTableValue(({ state }) => state.underPressSelect, table)
  // On a phone the file covers the list, in which the user may want to select more.
  const viewer = shown && shownFile && (isWide || !isSelecting) && (
    <FileFrame
      key={shown.id}
      file={shownFile}
      before={<CloseButton onClick={close} />}
      after={
        // On a phone the file covers the list and its toolbar.
        !isWide && !disabled && <RemoveButton onClick={() => void removeOpened()} />
      }
    />
  )
  return (
    <div className={css.files}>
      <div className={css.list} hidden={!!viewer && !isWide}>
        <InlineTable
          table={table}
          columns={columns}
          card={card}
          data={rows}
          {...(uploading.length > 0 && { noRowsRenderer: null })}
          onSelectedRowsChange={(chosen) => setSelected(chosen.map(({ original }) => original.id))}
          onRowDoubleClick={(_, { original }) => void downloadFiles([original.id])}
          actions={
            <ActionBar
              add={{ onClick: () => chooseFiles(add), disabled }}
              edit={
                shown && files.canRename(shown)
                  ? {
                      onClick: () => setRenamed(shown.id),
                      disabled,
                    }
                  : undefined
              }
              remove={selected.length > 0 ? { onClick: () => void removeFromList(), disabled } : undefined}
              download={selected.length > 0 ? () => void downloadFiles(selected) : undefined}
            />
          }
        />
        <Uploads uploading={uploading} />
      </div>
      {viewer &&
        (isWide ? (
          <ResizableArea
            className={css.file}
            handles="left"
            minWidth={300}
            maxWidth={1000}
            size={{ width }}
            onResize={(size) => setWidth(size.width ?? width)}
          >
            {viewer}
          </ResizableArea>
        ) : (
          <div className={css.file}>
            <Layer leave={close} />
            {viewer}
          </div>
        ))}
    </div>
  )
})

function toRow({ id, fileName, fileInfos, date }: Attachment) {
  const { name, extension } = splitFileName(fileName)
  return {
    id,
    type: extension.toUpperCase(),
    filename: name,
    filesize: fileInfos?.fileSize ?? 0,
    date,
  }
}

/** A file name that can be edited in place. */
function FileName({ value, row }: CellProps<string>) {
  const { rename } = row.original
  return rename ? <FileNameInput name={value} onEnd={rename} /> : value
}

/** Escape restores the old name. */
function FileNameInput({ name, onEnd }: { name: string; onEnd: (name: string) => void }) {
  const t = useT()
  const [typed, type] = useState(name)
  // Asks before the form closes, because the form does not know the name yet.
  useOpenEntry({}, typed === name ? undefined : typed)
  return (
    <input
      className={cells.editor}
      autoFocus
      aria-label={t('COMMON.FILE_NAME')}
      value={typed}
      onChange={({ target }) => type(target.value)}
      onFocus={(event) => isWindowChange(event) || event.target.select()}
      onBlur={(event) => isWindowChange(event) || onEnd(typed)}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' && event.key !== 'Escape') return
        // Otherwise Enter would submit the form, and Escape close it.
        event.preventDefault()
        event.stopPropagation()
        onEnd(event.key === 'Enter' ? typed : name)
      }}
    />
  )
}

const columns: Column[] = [
  { id: 'type', title: '', width: 60, cell: 'FileIcon' },
  { id: 'filename', title: 'COMMON.FILE_NAME', width: 300, cell: FileName },
  {
    id: 'filesize',
    title: 'COMMON.FILE_SIZE',
    width: 100,
    alignment: 'right',
    cell: ({ value }) => formatFileSize(value),
  },
  { id: 'userName', title: 'COMMON.CREATOR', width: 200, alignment: 'right' },
  { id: 'date', title: 'COMMON.DATE', width: 200, alignment: 'right', cell: 'Date' },
]
const card: ListCard = { icon: 'type', title: 'filename', second: ['userName'], above: 'date', below: ['filesize'] }
