import { use, useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { UseFormReturn } from 'react-hook-form'
import { notifyOnce } from '../../core/notify.ts'
import { announcementsMark } from '../../data/apiClient.tsx'
import { AttachmentsContext, type AttachmentsState } from '../../data/files.tsx'
import { inlinePicturesArrived } from '../../data/inlinePictures.ts'
import { useLockActions } from '../../data/locks.tsx'
import { useReadRecords } from '../../data/readRecords.ts'
import { searchHistoryEntities, useSearchHistory } from '../../data/searchHistory.ts'
import { type TextKey, t, useT } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { useRequired } from '../../lib/useRequired.ts'
import type { OpenEntries } from '../../ui/fields/openEntry.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { useOnEntityCreated } from '../../ui/stack/routes.ts'
import { useStackPlace } from '../../ui/stack/StackProvider.tsx'
import { toFormCustomFields } from '../fields/customFields.ts'
import { useLostPartner } from '../fields/useLostPartner.ts'
import { useHasComment, useMask } from '../mask.tsx'
import type { FieldEffects } from '../record/fieldEffects.ts'
import {
  type FormDefinition,
  type FormSaveResult,
  type FormSource,
  type NewRecord,
  readRecord,
} from '../record/form.ts'
import { inseparableIn } from '../record/linkedRecords.ts'
import { recordRequest } from '../record/useRecordSource.ts'
import type { FormValues } from '../record/values.ts'
import type { RecordEditor, Steps } from './recordEditor.ts'
import { RecordEditorContext, useRecordEditor } from './useRecordEditor.ts'
import { formChange, useUpsert } from './useUpsert.ts'

/** For sections that need a saved record, and for actions such as sending or printing it. */
export const useSave = () => useRequired(RecordEditorContext, 'useSave must be used within a <DefinedMask>').save

interface Options {
  definition: FormDefinition
  form: UseFormReturn<FormValues>
  isSchemaComing: boolean
  data: FormValues
  source: FormSource
  created: NewRecord
  effects: FieldEffects
  openEntries: OpenEntries
  onCreated: (record: FormValues) => void
  onAfterSave?: (record: FormValues) => void
  onNotSaved: () => void
}

/** Defines the steps of a save for a form. */
export function useSaveForm(options: Options) {
  const { definition, form, data, source, created, effects, openEntries, onCreated, onAfterSave, onNotSaved } = options
  const mask = useMask()
  const { useSave: useSending = useUpsert, useConfirmCreate = useNoQuestion, inseparable = [] } = definition
  const send = useSending(mask, definition)
  const confirmCreate = useConfirmCreate(mask)
  const { setObjectionListener } = useStackPlace()
  const files = use(AttachmentsContext)
  const latestFiles = useLatest(files)
  const savedFiles = useRef(files)
  const hasComment = useHasComment()
  const { saveSearchItem, saveSearchItemFromEnityData } = useSearchHistory()
  const showCreated = useOnEntityCreated(mask.isCreateMode)
  const holder = useHolder(options)
  const defaults = useArrival(created.isComing, created.origin.failed)
  const schema = useArrival(options.isSchemaComing)
  const confirmIncomplete = useConfirmIncomplete()

  const remember = (record: FormValues) => {
    const { id, name, number } = record
    const remembered = searchHistoryEntities.find((entity) => entity === definition.entity)
    if (remembered) saveSearchItem(remembered, { id: String(id), number: String(number ?? ''), name: name ?? '' })
    else saveSearchItemFromEnityData(record)
  }
  const onSaved: Steps['onSaved'] = (record, { stay, leave = onAfterSave }, outcome) => {
    if (mask.isCreateMode) remember(record)
    if (outcome === 'left') return savedFiles.current?.resetChanges()
    // Comments have their own send button, so the form stays open for an unsent one. It also stays for a choice or a
    // date that the user has begun during the save.
    if (outcome === 'finished' && !stay && !hasComment && !openEntries.all().length) {
      setObjectionListener(null)
      savedFiles.current?.resetChanges()
      return leave?.(record)
    }
    // The next save needs the ids that the server has assigned to new entries, and must not send the files again. They are
    // replaced only now, because the form shows them while a saved mail is being sent.
    flushSync(() => {
      savedFiles.current?.resetChanges()
      source.keep?.(record)
      if (!mask.isCreateMode) return
      showCreated(record.id, record.name ?? '')
      onCreated(record)
    })
    if (!source.keep) void source.refetch?.()
  }
  const steps: Steps = {
    // Waits for the schema and the defaults. Without them a note would belong to no company, and no one could see a new
    // project.
    arrive: async () => {
      await schema
      const isWhole =
        (await inlinePicturesArrived()) &&
        ((created.isComing ? await defaults : !created.origin.failed) || (await confirmIncomplete()))
      return isWhole && (await openEntries.settle())
    },
    holder: async () => {
      const answer = await holder(editor.follow)
      // The click was no answer to the warning that a colleague has saved the draft's record.
      return source.draft?.isUnnoticed?.() ? undefined : answer
    },
    confirm: async (change) => {
      const isNew = formChange(mask, change).mask.isCreateMode
      return !isNew || (await confirmCreate(change.values)) ? 'send' : 'edit'
    },
    send: async (change) => {
      const answer: FormSaveResult = await send(formChange(mask, change))
      const { find } = answer
      if (find)
        return {
          ...answer,
          find: async () => {
            const found = await find()
            if (typeof found === 'string') return found
            // Renders immediately, so that the save that follows does not send the files again.
            flushSync(() => files?.resetChanges())
            return found
          },
        }
      if (!answer.saved) return answer
      const hasMoreFiles = !isEqual(changesOf(files), changesOf(latestFiles.current))
      savedFiles.current = files
      return { ...answer, goesOn: hasMoreFiles || answer.goesOn }
    },
    read: (saved) => readRecord(definition, saved),
    fieldOfError: definition.fieldOfError,
    onSaved,
    onNotSaved,
  }
  const ties = { effects, inseparable: [...inseparableIn(definition.fields), ...inseparable] }
  const editor: RecordEditor = useRecordEditor(form, source.draft ? undefined : data, steps, ties)
  useEffect(() => () => editor.giveUp(), [editor])
  return editor
}

/**
 * Returns a function that asks who is editing the record. If the lock had expired before, or the server could not
 * announce changes, a colleague may have changed or deleted the record, so it is read again and passed to `follow`. For a
 * new record, its company is looked for. Returns undefined if the form must not be saved yet.
 */
function useHolder({ definition, source, form }: Options) {
  const mask = useMask()
  const { known } = useLockActions()
  const read = useReadRecords()
  const isPartnerGone = useLostPartner(form)
  const [opened] = useState(() => ({ lapses: 0, announcements: announcementsMark() }))
  const seen = useRef(opened)
  const stop = (reason: TextKey) => void notifyOnce({ text: t(reason), variant: 'error' })
  return async (follow: (record: FormValues) => void) => {
    const holder = await known()
    const { locked, lapses = 0 } = holder ?? {}
    const now = { lapses, announcements: announcementsMark() }
    const isCurrent = lapses === seen.current.lapses && now.announcements === seen.current.announcements
    if (!holder || locked || isCurrent) return holder
    try {
      if (mask.isCreateMode) return (await isPartnerGone()) ? undefined : holder
      if (source.draft) {
        const isOutdated = await source.draft.look()
        seen.current = now
        return isOutdated ? undefined : holder
      }
      const [record] = await read({ ...recordRequest(mask, definition), background: true }, 1)
      if (!record) {
        // The form then shows that it cannot be saved any more.
        void source.refetch?.()
        return stop('MASK.RECORD_DELETED')
      }
      seen.current = now
      follow(toFormCustomFields(readRecord(definition, record), mask.customFields))
      return holder
    } catch {
      return stop(mask.isCreateMode ? 'ERROR.COULD_NOT_REACH_SERVICE' : 'MASK.LOCK_UNKNOWN')
    }
  }
}

/** Returns a promise that resolves when something has loaded, or to false if loading has failed. */
function useArrival(isComing: boolean, failed = false) {
  const [arrival] = useState(() => {
    let tell = (_isWhole: boolean) => {}
    const told = new Promise<boolean>((resolve) => {
      tell = resolve
    })
    return { tell, told }
  })
  useEffect(() => {
    if (!isComing) arrival.tell(!failed)
  }, [isComing, failed, arrival])
  return arrival.told
}

/** Asks before a new record is saved without the company or project from which it was opened. */
function useConfirmIncomplete() {
  const t = useT()
  const { confirm } = useDialogs()
  return () =>
    confirm({
      title: t('MASK.ORIGIN_NOT_LOADED'),
      description: t('MASK.ORIGIN_NOT_LOADED_HINT'),
      confirmLabel: t('ALERTS.BTN_SAVE'),
      cancelLabel: t('ALERTS.BTN_ABORT'),
    })
}

const changesOf = (files: AttachmentsState | null) =>
  files && [files.currentUploadingFiles, files.temporaryFileUploads, files.filesToUpdate, files.fileIdsToDelete]

const useNoQuestion = () => () => Promise.resolve(true)
