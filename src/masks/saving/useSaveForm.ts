import { createContext, type RefObject, use, useEffect, useRef, useState } from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { AttachmentsContext, type AttachmentsState } from '../../data/files.tsx'
import { inlinePicturesArrived } from '../../data/inlinePictures.ts'
import { useLockActions } from '../../data/locks.tsx'
import type { SaveFailure } from '../../data/save.ts'
import { searchHistoryEntities, useSearchHistory } from '../../data/searchHistory.ts'
import { textOf } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { useIsThere } from '../../lib/useIsThere.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { useRequired } from '../../lib/useRequired.ts'
import { useOnEntityCreated } from '../../ui/stack/routes.ts'
import { useStackPlace } from '../../ui/stack/StackProvider.tsx'
import { useHasComment, useMask } from '../mask.tsx'
import type { FormChange, FormDefinition, FormSaveResult, FormSource } from '../record/form.ts'
import type { NewRecord } from '../record/useNewRecord.ts'
import { changedFields, type FormValues, isSelected } from '../record/values.ts'
import { SERVER_ERROR } from './formErrors.ts'
import { useUpsert } from './useUpsert.ts'

interface SaveOptions {
  /** Continues with the saved record instead of closing the form. */
  stay?: boolean
  /**
   * Also saves what the user types during the save. For callers that then open another view, which unmounts the form.
   */
  all?: boolean
  /**
   * Runs with the saved record before the form closes, for example to send it. If it returns false, the form stays
   * open.
   */
  finish?: (saved: FormValues) => Promise<boolean>
  /** Replaces closing the form, for example to open another page. Not called if the user has typed during the save. */
  leave?: (saved: FormValues) => void
}

/** Saves the form. Returns the saved record, or undefined if there was an error, which the form shows. */
type SaveForm = (options?: SaveOptions) => Promise<FormValues | undefined>

export const SaveFormContext = createContext<SaveForm | undefined>(undefined)

/** For sections that need a saved record, and for actions such as sending or printing it. */
export const useSave = () => useRequired(SaveFormContext, 'useSave must be used within an <EntityForm>')

interface Options {
  definition: FormDefinition
  form: UseFormReturn<FormValues>
  /** The values before the change. */
  stored: RefObject<FormValues>
  source: FormSource
  created: NewRecord
  onCreated: (id: number | string) => void
  onAfterSave?: (record: FormValues) => void
}

export function useSaveForm({ definition, form, stored, source, created, onCreated, onAfterSave }: Options) {
  const mask = useMask()
  const { useSave: useSending = useUpsert, useConfirmCreate = useNoQuestion } = definition
  const send: (change: FormChange) => Promise<FormSaveResult> = useSending(mask, definition)
  const confirmCreate = useConfirmCreate(mask)
  const { setObjectionListener } = useStackPlace()
  const attachments = use(AttachmentsContext)
  const latestAttachments = useLatest(attachments)
  const hasComment = useLatest(useHasComment())
  const { saveSearchItem, saveSearchItemFromEnityData } = useSearchHistory()
  const showCreated = useOnEntityCreated(mask.isCreateMode)
  const isMounted = useIsThere()
  /** Discarding also applies to a save in progress, while the form is still sliding out. */
  const isDiscarded = useRef(false)
  const isThere = () => isMounted() && !isDiscarded.current
  const lock = useLockActions()
  const arrival = useArrival(created)
  /** Whether there are changes since the last save that a working copy has stored outside the form. */
  const copyGoesOn = useRef(false)

  const save: SaveForm = async ({ stay = false, finish = yes, leave = onAfterSave } = {}) => {
    let record: FormValues | undefined
    let hasMore = false
    if (!(await inlinePicturesArrived())) return undefined
    // Waits for the defaults. Without them a note would belong to no company, and no one could see a new project.
    if (created.isComing) {
      let isWhole = false
      const wait = async () => {
        isWhole = await arrival()
      }
      await form.handleSubmit(wait, wait)()
      // An error message is shown and the user can see the missing values. They can save again without them.
      if (!isWhole) return undefined
    }
    const typing = watchTyping(form)
    await form.handleSubmit(async (values) => {
      if (mask.isCreateMode && !(await confirmCreate(values))) return
      // A colleague may have locked the record, or the user may have left the form.
      const held = await lock.known()
      if (!held || held.locked || !isThere()) return
      const sent = await send({ mask, values, stored: mask.isCreateMode ? {} : stored.current })
      const { saved, failed, goesOn, left } = sent
      if (failed) {
        for (const [name, value] of Object.entries(left ?? {})) form.setValue(name, value, { shouldDirty: true })
        return showRefusal(form, failed, definition)
      }
      record = saved
      copyGoesOn.current = !!goesOn
      const isFinished = isThere() && (await finish(saved))
      hasMore = !!goesOn || !isFinished || !isEqual(filesIn(attachments), filesIn(latestAttachments.current))
      // From now on only changes made during the save count as unsaved.
      stored.current = { ...values, id: saved.id }
      form.resetDefaultValues(stored.current)
      attachments?.resetChanges()
    })()
    const hasTyped = typing.end()
    if (!record) return undefined
    const { id, name, number } = record
    const remembered = searchHistoryEntities.find((entity) => entity === definition.entity)
    if (mask.isCreateMode && remembered)
      saveSearchItem(remembered, { id: String(id), number: String(number ?? ''), name: name ?? '' })
    else if (mask.isCreateMode) saveSearchItemFromEnityData(record)
    if (!isThere()) return record
    // Comments have their own send button, so the form stays open for an unsent one.
    if (!hasMore && !hasTyped && !stay && !hasComment.current) {
      setObjectionListener(null)
      leave?.(record)
      return record
    }
    // Updates the form with the answer, because the next save needs the ids of new entries.
    if (source.keep) source.keep(record)
    else void source.refetch?.()
    if (mask.isCreateMode) {
      showCreated(id, name ?? '')
      onCreated(id)
    }
    return record
  }

  const latestSave = useLatest(save)
  const isChanged = () =>
    source.copy ? copyGoesOn.current : isSelected(changedFields(form.getValues(), stored.current))
  const saveAll: SaveForm = async (options) => {
    let record = await save(options)
    while (record && options?.all && mask.isEditMode && isChanged()) {
      // After the next render, the files that were just sent no longer count as new.
      await new Promise((drawn) => setTimeout(drawn))
      record = await latestSave.current(options)
    }
    return record
  }

  // One save at a time: a double click must not create two records.
  const running = useRef<ReturnType<SaveForm>>(undefined)
  const saveOnce: SaveForm = (options) => {
    if (!running.current) isDiscarded.current = false
    running.current ??= saveAll(options).finally(() => {
      running.current = undefined
    })
    return running.current
  }
  const discard = () => {
    isDiscarded.current = true
  }
  return { save: saveOnce, discard }
}

/**
 * Returns a function that waits until all initial values of a new record are loaded. It resolves to false if loading
 * has failed.
 */
function useArrival({ isComing, origin: { failed } }: NewRecord) {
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
  return () => arrival.told
}

/** Detects changes during a save. They are not part of it, so the form must stay open. */
function watchTyping({ subscribe }: UseFormReturn<FormValues>) {
  let hasTyped = false
  const stop = subscribe({
    formState: { values: true },
    // Changes by the program have no type. They do not keep the form open.
    callback: ({ type }) => {
      hasTyped ||= type === 'change'
    },
  })
  return {
    end: () => {
      stop()
      return hasTyped
    },
  }
}

/** The state of the files, to detect changes during a save. */
const filesIn = (state: AttachmentsState | null) =>
  state && [state.currentUploadingFiles, state.temporaryFileUploads, state.filesToUpdate, state.fileIdsToDelete]

/** Shows errors of the server at their fields. The others are already shown in a message. */
function showRefusal(form: UseFormReturn<FormValues>, { errors }: SaveFailure, { fieldOfError }: FormDefinition) {
  for (const error of errors) {
    const field = fieldOfError?.(error) ?? error.property
    if (field) form.setError(field, { type: SERVER_ERROR, message: textOf('ERROR', error.code) ?? error.message })
  }
}

const yes = () => Promise.resolve(true)
const useNoQuestion = () => yes
