import { createContext, type FocusEvent, type MouseEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { UseFormReturn } from 'react-hook-form'
import { notify } from '../../core/notify.ts'
import { useIsSessionEnded } from '../../core/user.tsx'
import { useObjectLock } from '../../data/locks.tsx'
import { useMostAtOnce } from '../../data/permissions.ts'
import type { AnyShape } from '../../data/request.ts'
import { type RelationInput, useDataMutation } from '../../data/save.ts'
import { type TextKey, t } from '../../i18n/texts.ts'
import { isEqual } from '../../lib/equal.ts'
import { serialQueue } from '../../lib/serialQueue.ts'
import { useBackOnline } from '../../lib/useBackOnline.ts'
import { useFocusWithin } from '../../lib/useFocusWithin.ts'
import type { EntityType } from '../../model/index.ts'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import { useWordKeeper } from '../../ui/stack/leaving.ts'
import { changedFields, type FormValues, isSelected, pickSelectedFields } from '../record/values.ts'
import { follow } from '../saving/follow.ts'
import { SERVER_ERROR } from '../saving/formErrors.ts'

export interface SavingRules {
  /** The lists that are sent in addition to the changed fields. */
  relations?: (changes: FormValues) => Record<string, RelationInput> | undefined
  /** Returns further values that a change sets in one of the records. */
  consequences?: (changes: FormValues, record: FormValues) => FormValues | undefined
  /** Returns the reason why a change cannot be saved for one of the records. */
  objection?: (changes: FormValues, record: FormValues) => TextKey | false
}

interface Options extends SavingRules {
  entity: EntityType
  records: readonly FormValues[]
  /** The number of selected records, which can be higher than that of the loaded ones. */
  selected: number
  fields: AnyShape
  form: UseFormReturn<FormValues>
  /** The values that all records share, as currently stored. */
  common: FormValues
}

/** Props for the elements that contain the fields. */
export interface EditEvents {
  'data-self-saving': true
  onFocus: (event: FocusEvent) => void
  onInput: () => void
  onBlur: () => void
  /** Tells the user why a field cannot be edited. */
  onClick?: (event: MouseEvent) => void
}

export const EditEventsContext = createContext<EditEvents | undefined>(undefined)

/**
 * Saves choices immediately, and typed text when the user leaves the field. The records are locked while the focus is
 * in a field and until its change is saved.
 */
export function useSelfSaving({
  entity,
  records,
  selected,
  fields,
  form,
  common,
  relations,
  consequences,
  objection,
}: Options): EditEvents {
  const ids = records.map(({ id }) => id)
  const [upsert] = useDataMutation({ untyped: true, entity, responseData: fields })
  const { lock, unlock, known } = useObjectLock({ subEntityType: entity, subEntityIds: ids.map(String) })
  const mayChange = useMayChange(selected)
  const [inTurn] = useState(serialQueue)
  const hold = useRef({ isHeld: false, isInside: false })

  /** The last known stored values. */
  const stored = useRef(common)
  const refused = useRef<FormValues>(undefined)
  const isChanged = () => isSelected(changedFields(form.getValues(), stored.current))
  const unsaved = () => {
    const values = form.getValues()
    const { id: _, ...changes } = pickSelectedFields(values, changedFields(values, stored.current))
    return changes
  }

  // Keeps unsaved changes until the user returns to the record, because they may leave it before the server has
  // answered.
  const typed = useWordKeeper<Typed>(`${entity} ${ids.join()}`)
  const keepTyped = (refusal = typed.get()?.refusal) =>
    typed.keep(isChanged() ? { changes: unsaved(), refusal } : undefined)
  const markRefused = ({ changes, refusal }: Typed) => {
    refused.current = changes
    for (const name of Object.keys(changes)) form.setError(name, { type: SERVER_ERROR, message: refusal })
  }
  /** Keeps the typed values and marks them as not saved. When the user returns to the fields, they are sent again. */
  const refuse = (words: Typed) => {
    typed.keep(words)
    markRefused(words)
  }

  const followed = useRef(common)
  const goOnWith = useEffectEvent((record: FormValues) => {
    if (followed.current === record) return
    followed.current = record
    stored.current = follow(form, record, stored.current).stored
    if (typed.get()) keepTyped()
  })
  useEffect(() => goOnWith(common), [common])

  const takeUp = useEffectEvent(() => {
    const words = typed.get()
    if (!words) return
    form.setValues({ ...form.getValues(), ...words.changes })
    if (words.refusal) markRefused(words)
  })
  useEffect(() => takeUp(), [])
  const forgetRefusal = () => {
    if (typed.get()?.refusal) form.clearErrors()
    typed.keep(undefined)
    keepTyped()
  }
  const take = () => {
    if (hold.current.isHeld) return
    hold.current.isHeld = true
    lock()
    // The list may not know of the lock yet, or the record is open in another tab. Tells the user why the fields become
    // read-only.
    void known().then((held) => {
      if (held?.locked) tellNotPossible(t('MASK.MASK_OPENED_BY', { userName: held.user?.displayName ?? '' }))
    })
  }

  const saveChanges = async () => {
    if (!isChanged()) return forgetRefusal()
    if (isEqual(unsaved(), refused.current)) return
    take()
    const held = await known()
    if (!held) return refuse({ changes: unsaved(), refusal: t('MASK.LOCK_UNKNOWN') })
    const reason = records.map((record) => objection?.(unsaved(), record)).find(Boolean)
    if (reason) notify({ text: t(reason), variant: 'error' })
    if (held.locked || reason || !(await mayChange())) {
      form.reset(stored.current)
      return forgetRefusal()
    }

    const before = stored.current
    const changes = unsaved()
    const results = await Promise.all(
      records.map((record) =>
        upsert({ ...changes, ...consequences?.(changes, record), id: record.id }, { relations: relations?.(changes) }),
      ),
    )
    const refusal = results.find(({ failed }) => failed)?.failed
    if (!refusal) {
      stored.current = { ...stored.current, ...changes }
      form.resetDefaultValues(stored.current)
      return forgetRefusal()
    }
    if (ids.length > 1) {
      form.reset(before)
      return forgetRefusal()
    }
    refuse({ changes, refusal: refusal.error.message })
  }
  const save = () => inTurn(saveChanges)
  const release = async () => {
    await save()
    if (!hold.current.isHeld || hold.current.isInside) return
    hold.current.isHeld = false
    unlock()
  }

  /** Sends refused changes again as soon as possible, even if the user does not return to them. */
  const tryAgain = () =>
    void inTurn(async () => {
      if (!refused.current) return
      refused.current = undefined
      await saveChanges()
    }).then(release)
  useBackOnline(tryAgain)
  const isEnded = useIsSessionEnded()
  const goOn = useEffectEvent(tryAgain)
  useEffect(() => (isEnded ? () => goOn() : undefined), [isEnded])

  const onChange = useEffectEvent((type?: string) => {
    if (type !== 'change') return
    keepTyped()
    if (!isTyping()) void save()
  })
  const { subscribe } = form
  useEffect(() => subscribe({ formState: { values: true }, callback: ({ type }) => onChange(type) }), [subscribe])
  const leave = () => {
    hold.current.isInside = false
    void release()
  }
  // Also saves when the user selects another record while typing.
  const onUnmount = useEffectEvent(leave)
  useEffect(() => () => onUnmount(), [])

  const within = useFocusWithin({
    onEnter: () => {
      refused.current = undefined
      hold.current.isInside = true
      take()
    },
    onLeave: leave,
  })
  return {
    'data-self-saving': true,
    onFocus: ({ target, relatedTarget }) =>
      changesSomething(target, relatedTarget) ? within.onFocus() : within.onBlur(),
    onInput: within.onFocus,
    onBlur: () => {
      void save()
      within.onBlur()
    },
  }
}

/** Unsaved changes. */
interface Typed {
  changes: FormValues
  /** The reason, if the server has refused them. */
  refusal?: string
}

/**
 * Whether the focus means that the user edits the record. A link, or the focus that a closing picker returns to its
 * field, must not lock the record for colleagues. The toolbar of a text editor belongs to editing.
 */
function changesSomething(target: Element, before: Element | null) {
  if (target.matches('[data-self-saving] :is(a, button)')) return !!target.closest('[role=toolbar]')
  const isBack = target.closest('[data-self-saving]') && !before?.closest('[data-self-saving]')
  return !isBack || !before?.closest('[role=dialog]')
}

/** The search fields of pickers do not count, because they are outside the preview. */
const isTyping = () =>
  !!document.activeElement?.matches(
    ':is(input, textarea, [contenteditable=true]):is([data-self-saving], [data-self-saving] *)',
  )

export const tellNotPossible = (reason: string) =>
  notify({ text: `${t('MASK.EDITING_NOT_POSSIBLE')} | ${reason}`, variant: 'info' })

/** Asks before several records are changed, and refuses too many. */
function useMayChange(count: number) {
  const { confirm, alert } = useDialogs()
  const limit = useMostAtOnce()
  return async () => {
    if (count > limit) {
      await alert({ title: t('ALERTS.EDIT.NOT_ALLOWED'), description: t('ALERTS.EDIT.MAX_WARNING', { count: limit }) })
      return false
    }
    if (count === 1) return true
    return confirm({
      title: t('ALERTS.EDIT.MULTIPLE_TITLE'),
      description: t('ALERTS.EDIT.MULTIPLE_WARNING', { count }),
      confirmLabel: t('ALERTS.BTN_OK'),
      cancelLabel: t('ALERTS.BTN_ABORT'),
    })
  }
}
