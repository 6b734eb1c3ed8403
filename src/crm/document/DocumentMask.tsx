import { Share2 } from 'lucide-react'
import { DateTime } from 'luxon'
import { type ReactNode, use, useState } from 'react'
import { notify } from '../../core/notify.ts'
import { useUser } from '../../core/user.tsx'
import { AttachmentsContext, type TemporaryFileUpload } from '../../data/files.tsx'
import { useDataMutation } from '../../data/save.ts'
import { writeMoment } from '../../i18n/dates.ts'
import { findText, t, useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { isEqual } from '../../lib/equal.ts'
import { renameFile } from '../../lib/files.ts'
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { topicRelation } from '../../masks/fields/topicMarks.ts'
import { MaskSaveButton } from '../../masks/frame/MaskSaveButton.tsx'
import { type MaskConfig, useMask } from '../../masks/mask.tsx'
import { withRecord } from '../../masks/maskOf.tsx'
import { defineForm, type FormChange, type FormDefinition } from '../../masks/record/form.ts'
import { useEntityRights } from '../../masks/record/useEntityRights.ts'
import { useRecordSource } from '../../masks/record/useRecordSource.ts'
import type { FormValues } from '../../masks/record/values.ts'
import { useUpsert } from '../../masks/saving/useUpsert.ts'
import { documentRecord, letterRecord } from '../../records/document.ts'
import { markedAsHtml } from '../../ui/richText/emailHtml.ts'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { BeginningProvider, suggestedName, useBeginning } from './beginning.tsx'
import { CreateWizard } from './CreateWizard.tsx'
import { DocumentTab } from './DocumentTab.tsx'
import { documentFields, letterFields } from './documentFields.ts'
import { useLastTemplate } from './lastTemplate.ts'

function useDocumentDefaults(mask: MaskConfig): FormValues {
  const user = useUser()
  const { beginning } = useBeginning()
  const [now] = useState(() => writeMoment(DateTime.now()))
  const isFromTemplate = beginning?.kind === 'template'
  const basedOnTemplate = useLastTemplate(mask, { skip: !isFromTemplate })
  return {
    ...suggestedName(beginning),
    ...(isFromTemplate && { basedOnTemplate }),
    date: now,
    user: user && { id: user.benutzerCode, displayName: user.displayName },
    creatorUserId: user?.benutzerCode,
    infoWindowName: mask.entityVariant ?? '',
  }
}

/** Adds the target folder to an uploaded file or a template. */
function fileOf({ values }: FormChange<'document' | 'letter'>, file: object) {
  const { assignedToFolder } = values as FormValues
  return { subDirectory: assignedToFolder?.name, ...file }
}

function filesOf(uploads: readonly TemporaryFileUpload[], change: FormChange<'document' | 'letter'>) {
  const { filePath, basedOnTemplate, fileNotes, note } = change.values as FormValues
  if (basedOnTemplate) {
    // File systems limit the length of names.
    const [subject = ''] = (note ?? '').trim().slice(0, 100).split('\n')
    const targetfileName = filePath || renameFile(basedOnTemplate.body ?? '', subject)
    return { fileContent: fileOf(change, { targetfileName, templateCode: basedOnTemplate.id }) }
  }
  if (change.mask.entity === 'letter') {
    const [file] = uploads
    return file ? { fileContent: fileOf(change, { targetfileName: file.fileName, tempFileId: file.id }) } : {}
  }
  if (!uploads.length) return {}
  const fileContents = uploads.map(({ id, fileName }) =>
    // The server rejects empty notes.
    fileOf(change, { targetfileName: fileName, tempFileId: id, bodyHtml: markedAsHtml(fileNotes?.[id]) || ' ' }),
  )
  return { fileContents }
}

/** Also saves changed notes: each belongs to a file, which is a document of its own. */
function useSaveWithNotes(mask: MaskConfig, form: FormDefinition) {
  const save = useUpsert(mask, form)
  const [saveNote] = useDataMutation({ entity: 'document', responseData: { id: null } })
  return async (change: FormChange) => {
    const before: FormValues[] = change.stored.childDocuments ?? []
    const changed = ((change.values.childDocuments ?? []) as FormValues[]).filter(
      (child) => !isEqual(child.noteHtml, before.find(({ id }) => id === child.id)?.noteHtml),
    )
    for (const { id, noteHtml } of changed) {
      const { failed } = await saveNote({ id, noteHtml: markedAsHtml(noteHtml) })
      if (failed) return { failed }
    }
    return save(change)
  }
}

/** Prevents saving a document whose upload has failed. */
function useConfirmFile() {
  const { beginning } = useBeginning()
  const hasFile = !!use(AttachmentsContext)?.fileList.length
  return async () => {
    const isComplete = beginning?.kind !== 'file' || hasFile
    if (!isComplete) notify({ text: t('FILE.createFrom.missing'), variant: 'error' })
    return isComplete
  }
}

function DocumentActions({ children }: { children: ReactNode }) {
  const t = useT()
  const { isEditMode } = useMask()
  const hasRoom = useIsScreenFrom('md')
  return (
    <>
      {isEditMode && hasRoom && (
        <MaskSaveButton
          disabled
          type="button"
          label="INPUTS.SHARE"
          Icon={Share2}
          disableReason={t('COMMON.NOT_THERE_YET')}
        />
      )}
      {children}
    </>
  )
}

const common = {
  startsIn: 'note',
  title: (_values, { entity, entityVariant, params: { customizedTitle } }) =>
    customizedTitle
      ? findText(customizedTitle) || customizedTitle
      : entityVariant || t(entity === 'letter' ? 'COMMON.LETTER' : 'COMMON.DOCUMENT'),
  subTitle: ({ note }) => note ?? '',
  pageTitle: ({ fileInfos }) => fileInfos?.fileEntityFilename,
  Actions: DocumentActions,
  useSource: (mask, form) => {
    const { beginning } = useBeginning()
    const stored = useRecordSource(mask, form)
    return mask.isCreateMode && !beginning ? { state: 'loading', instead: <CreateWizard /> } : stored
  },
  useDefaults: useDocumentDefaults,
  useConfirmCreate: useConfirmFile,
  effects: {
    // Folders belong to a project, so another project clears the folder. Only this form can choose one.
    project: () => ({ assignedToFolder: null }) as FormValues,
  },
  check: (values) =>
    ({
      basedOnTemplate:
        'basedOnTemplate' in values && !(values as FormValues).basedOnTemplate && t('ERROR.REQUIRED_TEMPLATE'),
    }) as object,
  relations: topicRelation,
  uploads: filesOf,
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: DocumentTab }, 'history'],
} satisfies Partial<FormDefinition<'document' | 'letter'>>

const documentForm = defineForm({
  ...common,
  entity: 'document',
  record: documentRecord,
  fields: documentFields,
  input: (input) => ({ ...input, ...(input.noteHtml && { noteHtml: markedAsHtml(input.noteHtml) }) }),
  useSave: useSaveWithNotes,
})
const letterForm = defineForm({
  ...common,
  entity: 'letter',
  record: letterRecord,
  fields: letterFields,
  maxFiles: 1,
  // Letters have no rights of their own; those for documents apply.
  useRights: (mask, record) => useEntityRights({ ...mask, entity: 'document' }, record),
})

const formOf = ({ entity }: MaskProps) => (entity === 'letter' ? letterForm : documentForm)

/** The form of a document or letter, with its file beside the fields. */
export const DocumentMask = withRecord(formOf, (props: MaskProps) => (
  <BeginningProvider>
    <DefinedMask form={formOf(props)} {...props} />
  </BeginningProvider>
))
