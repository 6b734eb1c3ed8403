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
  /** Goes on with the saved record in place of closing the form. */
  stay?: boolean
  /** Saves what is typed meanwhile, too: for whoever opens another view over the form, which ends it. */
  all?: boolean
  /** What is done with the saved record before the form closes, such as sending it; false keeps the form open. */
  finish?: (saved: FormValues) => Promise<boolean>
  /** Where one goes after the save, in place of closing the form; whoever has typed on stays. */
  leave?: (saved: FormValues) => void
}

/** Answers the saved record; undefined when something was wrong, which the form then says. */
type SaveForm = (options?: SaveOptions) => Promise<FormValues | undefined>

export const SaveFormContext = createContext<SaveForm | undefined>(undefined)

/** For sections that need a saved record, and for what is done with one: mail it, print it. */
export const useSave = () => useRequired(SaveFormContext, 'useSave must be used within an <DefinedMask>')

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
  /** Whoever discards the form while it is being saved means that, too. It still slides out then. */
  const isDiscarded = useRef(false)
  const isThere = () => isMounted() && !isDiscarded.current
  const lock = useLockActions()
  const arrival = useArrival(created)
  /** Changes that came during the last save, as far as they are kept outside the form. */
  const copyGoesOn = useRef(false)

  const save: SaveForm = async ({ stay = false, finish = yes, leave = onAfterSave } = {}) => {
    let record: FormValues | undefined
    let hasMore = false
    if (!(await inlinePicturesArrived())) return undefined
    // Saved without what it begins with, a note would be about nobody, and a project would be seen by nobody.
    if (created.isComing) {
      let isWhole = false
      const wait = async () => {
        isWhole = await arrival()
      }
      await form.handleSubmit(wait, wait)()
      // The user has been told, and sees what is missing: he may save it so.
      if (!isWhole) return undefined
    }
    const typing = watchTyping(form)
    await form.handleSubmit(async (values) => {
      if (mask.isCreateMode && !(await confirmCreate(values))) return
      // By now the record may be somebody else's, and who has left the form has given it up.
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
      // From here on only what was typed during the save counts as changed.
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
    // A comment is sent by its own button: who has written one is not thrown out.
    if (!hasMore && !hasTyped && !stay && !hasComment.current) {
      setObjectionListener(null)
      leave?.(record)
      return record
    }
    // The form goes on with what the server has made of it: the next save must know the ids of new entries.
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
      // Once that is drawn, the files that have just travelled are no longer new.
      await new Promise((drawn) => setTimeout(drawn))
      record = await latestSave.current(options)
    }
    return record
  }

  // One at a time: a double click must not create two records.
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

/** For a save that begins before all is there: waits until nothing is on its way any more, and answers whether it came. */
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

/** What is typed while a save is on its way is not part of it: the form must not close over it. */
function watchTyping({ subscribe }: UseFormReturn<FormValues>) {
  let hasTyped = false
  const stop = subscribe({
    formState: { values: true },
    // What the form fills in by itself has no type: it would keep the form open over nobody's words.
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

/** What is done with files while a save is on its way is not part of it either. */
const filesIn = (state: AttachmentsState | null) =>
  state && [state.currentUploadingFiles, state.temporaryFileUploads, state.filesToUpdate, state.fileIdsToDelete]

/** What the server says about one field stands beside that field; the rest has been said in a message. */
function showRefusal(form: UseFormReturn<FormValues>, { errors }: SaveFailure, { fieldOfError }: FormDefinition) {
  for (const error of errors) {
    const field = fieldOfError?.(error) ?? error.property
    if (field) form.setError(field, { type: SERVER_ERROR, message: textOf('ERROR', error.code) ?? error.message })
  }
}

const yes = () => Promise.resolve(true)
const useNoQuestion = () => yes
