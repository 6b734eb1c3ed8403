import { Camera, Plus, Upload } from 'lucide-react'
import { type ReactNode, use, useState } from 'react'
import { useWatch } from 'react-hook-form'
import { type Attachment, AttachmentsContext } from '../../data/files.tsx'
import { useT } from '../../i18n/texts.ts'
import { renameFile, splitFileName } from '../../lib/files.ts'
import { MaskController } from '../../masks/fields/binding.tsx'
import { MaskTextEditor } from '../../masks/fields/MaskTextEditor.tsx'
import { type StoredFile, StoredFiles } from '../../masks/files/StoredFiles.tsx'
import { Uploads } from '../../masks/files/Uploads.tsx'
import { WebPage, webPageOf } from '../../masks/files/WebPage.tsx'
import { useMask, useMayEdit } from '../../masks/mask.tsx'
import { PictureSource } from '../../masks/pictures/PictureSource.tsx'
import type { FormValues } from '../../masks/record/values.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { RemoveButton } from '../../ui/buttons/iconButtons.tsx'
import { isWindowChange } from '../../ui/fields/fieldEntry.ts'
import { LabeledInput } from '../../ui/fields/LabeledInput.tsx'
import { chooseFiles } from '../../ui/files/chooseFiles.ts'
import { CollapsibleSection } from '../../ui/look/CollapsibleSection.tsx'
import { useBeginning } from './beginning.tsx'
import css from './DocumentMask.module.css'

/** The content of a document: new or stored files, a web page, or a template. */
export function DocumentFiles() {
  const { isCreateMode } = useMask()
  const { beginning } = useBeginning()
  const page = webPageOf({ filePath: useWatch({ name: 'filePath' }) })
  if (isCreateMode && beginning?.kind === 'file') return <NewFiles />
  return (
    <Preview>
      {page ? (
        <WebPage canOpenElsewhere address={page} />
      ) : isCreateMode && beginning?.kind === 'template' ? (
        <TemplateFile />
      ) : (
        <KeptFiles />
      )}
    </Preview>
  )
}

function Preview({ tools, children }: { tools?: ReactNode; children: ReactNode }) {
  const t = useT()
  return (
    <CollapsibleSection
      defaultOpen
      title={t('COMMON.PREVIEW')}
      headerBar={tools}
      className={css.files}
      headerClassName={css.head}
      collapseContainerStyles={css.shown}
    >
      {children}
    </CollapsibleSection>
  )
}

function TemplateFile() {
  const t = useT()
  const template: (StoredFile & { body: string }) | null | undefined = useWatch({ name: 'basedOnTemplate' })
  if (!template?.fileInfos?.previewUrl) return <p className={css.nothing}>{t('MASK.NO_TEMPLATE_PREVIEW')}</p>
  const fileInfos = { ...template.fileInfos, fileEntityFilename: template.body }
  return <StoredFiles files={[{ ...template, fileInfos }]} canOpenElsewhere={false} />
}

function NewFiles() {
  const t = useT()
  const { entity } = useMask()
  const { fileList, uploading, uploadFiles, markFilesToDelete } = use(AttachmentsContext)!
  const { begin } = useBeginning()
  const isLetter = entity === 'letter'
  const isUploading = uploading.length > 0
  // Letters have a single file, so a new one replaces it.
  const replace = (file: File) => {
    markFilesToDelete(fileList.map(({ id }) => id))
    void uploadFiles([file])
    begin({ kind: 'file', files: [file] })
  }
  const tools = isLetter ? (
    // Locked during an upload: with two uploads, the wrong file could arrive last.
    <div inert={isUploading}>
      <PictureSource className={css.bar} onImageChoosen={replace}>
        {({ chooseFile, takePicture }) => (
          <>
            <BaseActionButton
              icon={<Upload size={20} />}
              title={t('FILE.createFrom.upload')}
              disabled={isUploading}
              onClick={chooseFile}
            />
            {takePicture && (
              <BaseActionButton
                icon={<Camera size={20} />}
                title={t('FILE.createFrom.camera')}
                disabled={isUploading}
                onClick={takePicture}
              />
            )}
          </>
        )}
      </PictureSource>
    </div>
  ) : (
    <div className={css.bar}>
      <IconButtonWithTooltip
        icon={<Plus size={20} />}
        tooltip={t('FILE.createFrom.upload_many')}
        onClick={() => chooseFiles((chosen) => void uploadFiles(chosen))}
      />
    </div>
  )
  return (
    <Preview tools={tools}>
      {isUploading ? (
        <Uploads uploading={uploading} />
      ) : (
        <StoredFiles
          hasOverview
          files={fileList.map(uploaded)}
          canOpenElsewhere={false}
          tools={({ id }) => fileList.length > 1 && <RemoveButton onClick={() => markFilesToDelete([id])} />}
          note={
            isLetter
              ? undefined
              : ({ id }) => (
                  <div key={id} className={css.details}>
                    <FileName file={fileList.find((file) => file.id === id)!} />
                    <Note name={`fileNotes.${id}`} />
                  </div>
                )
          }
        />
      )}
    </Preview>
  )
}

/** The name under which a new file is stored. */
function FileName({ file }: { file: Attachment }) {
  const t = useT()
  const { markFilesToUpdate } = use(AttachmentsContext)!
  const [typed, type] = useState<string>()
  return (
    <LabeledInput
      label={t('COMMON.FILE_NAME')}
      value={typed ?? splitFileName(file.fileName).name}
      onChange={({ target }) => type(target.value)}
      onBlur={(event) => {
        if (isWindowChange(event)) return
        if (typed !== undefined) markFilesToUpdate({ ...file, fileName: renameFile(file.fileName, typed) })
        type(undefined)
      }}
    />
  )
}

const uploaded = ({ id, fileName, fileInfos }: Attachment): StoredFile => ({
  id,
  fileInfos: { ...fileInfos, fileEntityFilename: fileName } as StoredFile['fileInfos'],
})

function KeptFiles() {
  const mayEdit = useMayEdit()
  const { entity, id } = useMask()
  const record = useWatch() as FormValues
  const children: FormValues[] = record.childDocuments ?? []
  const isDocument = entity === 'document'
  return (
    <StoredFiles
      hasOverview
      files={[{ ...record, id: record.id ?? id }, ...children] as StoredFile[]}
      canOpenElsewhere={mayEdit}
      pdfToMark={(file) =>
        isDocument && mayEdit ? { entityType: 'document', entityId: Number(id), docId: Number(file.id) } : undefined
      }
      note={
        isDocument
          ? (file) => {
              const place = children.findIndex((child) => child.id === file.id)
              return (
                <div key={file.id} className={css.details}>
                  <Note name={place < 0 ? 'noteHtml' : `childDocuments.${place}.noteHtml`} />
                </div>
              )
            }
          : undefined
      }
    />
  )
}

/** The note on a file. */
function Note({ name }: { name: string }) {
  const t = useT()
  return (
    <MaskController
      name={name}
      render={({ field }) => (
        <MaskTextEditor
          isHtml
          brief
          label={t('COMMON.NOTE')}
          isPlainAtRest
          minRows={2}
          maxRows={8}
          value={field.value}
          onChange={field.onChange}
          onBlur={field.onBlur}
        />
      )}
    />
  )
}
