import { type ReactNode, use, useEffect, useSyncExternalStore } from 'react'
import { closeNotice, notify, notifyOnce } from '../../core/notify.ts'
import { t } from '../../i18n/texts.ts'
import { createListeners } from '../../lib/listeners.ts'
import { plainText } from '../../lib/plainText.ts'
import { enumerations } from '../../pickers/enumerations.tsx'
import { OpenEntriesContext, useOpenEntryState, useTextsLeftOpen } from '../../ui/fields/openEntry.ts'
import { useLeftBehind } from '../../ui/stack/LeftBehind.tsx'
import { useInputKeeper, useKeptInput, useUnsavedInput } from '../../ui/stack/leaving.ts'
import type { FormValues } from '../record/values.ts'
import type { RecordEditor } from '../saving/recordEditor.ts'
import { useEditorPlace } from '../saving/useRecordEditor.ts'
import css from './preview.module.css'

/** The previews that the user sees. A record can have two: beside the list and in a drawer. */
const onScreen = new Set<{ place: string }>()
const isOnScreen = (place: string) => [...onScreen].some((one) => one.place === place)
const { subscribe, tell } = createListeners()

interface Options {
  /** The key under which the preview keeps its unsaved changes. */
  place: string
  /** The name of the record in the message. */
  name: string
  /** A hidden preview of the same record. Without it the changes wait until the user returns. */
  sender?: ReactNode
  /** Set in the hidden preview itself. */
  isSender?: boolean
}

/**
 * Returns a function to call when the user has left a preview. If its changes could not be saved, it says where they
 * wait, and `sender` sends them as soon as possible.
 */
export function useUnsentChanges({ place, name, sender, isSender = false }: Options) {
  const { add } = useLeftBehind()
  const { get } = useInputKeeper<RecordEditor>(place)
  useEffect(() => {
    if (isSender) return
    const preview = { place }
    onScreen.add(preview)
    tell()
    return () => void onScreen.delete(preview)
  }, [place, isSender])
  return () => {
    if (isSender || !get()?.reasons() || isOnScreen(place)) return
    add(place, <UnsentChanges place={place} name={name} sender={sender} />)
  }
}

/** The open messages of `useTellOpenEntries`, by the place of their preview. */
const told = new Map<string, number>()

/**
 * Shows the texts that were no values yet when the user left the preview, such as "31.02.". Returns a function to call when
 * the user has come back and saved a change: the message is outdated then.
 */
export function useTellOpenEntries(place: string, name: string) {
  // A reload would lose them.
  useUnsavedInput(!!useOpenEntryState())
  useTextsLeftOpen(use(OpenEntriesContext), (typed) => {
    const text = [t('MASK.NOT_SAVED_YET', { name }), ...typed].join(' | ')
    told.set(place, notify({ text, variant: 'error', autoHideDuration: null }))
  })
  return () => {
    const key = told.get(place)
    if (key !== undefined && told.delete(place)) closeNotice(key)
  }
}

/** The server's names of choices, such as the states of a task. */
const choices = new Set<unknown>(Object.values(enumerations).flatMap(({ values }) => values))

/** Shows the words that the user has typed into a deleted record, so that they can be used elsewhere. */
export function tellGone(changes: FormValues) {
  const typed = Object.values(changes).flatMap((value) =>
    typeof value === 'string' && !choices.has(value) ? plainText(value) : [],
  )
  notifyOnce({ text: [t('MASK.RECORD_NOT_FOUND'), ...typed].join(' | '), variant: 'error', autoHideDuration: null })
}

/** Replaces the preview of a deleted record. */
export function RecordGone({ place }: { place: string }) {
  const { get, keep } = useEditorPlace(place)
  useEffect(() => {
    const kept = get()
    if (kept) tellGone(kept.unsaved())
    keep(undefined)
  }, [get, keep])
  return <p className={css.message}>{t('MASK.RECORD_NOT_FOUND')}</p>
}

/** Shows a message until the changes are sent or the user returns to them. */
function UnsentChanges({ place, name, sender }: Options) {
  const { remove } = useLeftBehind()
  const { input: editor } = useKeptInput<RecordEditor>(place)
  const isBack = useSyncExternalStore(subscribe, () => isOnScreen(place))
  const isWaiting = !isBack && !!editor
  const reason = useSyncExternalStore(editor?.subscribe ?? subscribe, () => Object.values(editor?.reasons() ?? {})[0])
  useEffect(() => {
    if (!isWaiting) return remove(place)
    const text = [t('MASK.NOT_SAVED_YET', { name }), reason].filter(Boolean).join(' | ')
    const key = notify({ text, autoHideDuration: null })
    return () => closeNotice(key)
  }, [isWaiting, place, name, reason, remove])
  return isWaiting && <div hidden>{sender}</div>
}
