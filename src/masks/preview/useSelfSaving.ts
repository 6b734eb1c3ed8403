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
  /** The lists that travel beside the changed fields. */
  relations?: (changes: FormValues) => Record<string, RelationInput> | undefined
  /** What else the change of a field changes in one of the records. */
  consequences?: (changes: FormValues, record: FormValues) => FormValues | undefined
  /** Why a change cannot be saved for one of the records. */
  objection?: (changes: FormValues, record: FormValues) => TextKey | false
}

interface Options extends SavingRules {
  entity: EntityType
  records: readonly FormValues[]
  /** How many records are selected: more than those that are loaded. */
  selected: number
  fields: AnyShape
  form: UseFormReturn<FormValues>
  /** What the records have in common, always as it is stored now. */
  common: FormValues
}

/** For whatever holds fields. */
export interface EditEvents {
  'data-self-saving': true
  onFocus: (event: FocusEvent) => void
  onInput: () => void
  onBlur: () => void
  /** Says why a field cannot be changed. */
  onClick?: (event: MouseEvent) => void
}

export const EditEventsContext = createContext<EditEvents | undefined>(undefined)

/**
 * Saves what is chosen at once, what is typed when the field is left. The records are held only while somebody is in
 * one of the fields, and until what he has changed there is saved.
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

  /** What the server has, as far as it is known here. */
  const stored = useRef(common)
  const refused = useRef<FormValues>(undefined)
  const isChanged = () => isSelected(changedFields(form.getValues(), stored.current))
  const unsaved = () => {
    const values = form.getValues()
    const { id: _, ...changes } = pickSelectedFields(values, changedFields(values, stored.current))
    return changes
  }

  // Whoever comes back to the record finds what is not saved: he may have left it before the answer.
  const typed = useWordKeeper<Typed>(`${entity} ${ids.join()}`)
  const keepTyped = (refusal = typed.get()?.refusal) =>
    typed.keep(isChanged() ? { changes: unsaved(), refusal } : undefined)
  const markRefused = ({ changes, refusal }: Typed) => {
    refused.current = changes
    for (const name of Object.keys(changes)) form.setError(name, { type: SERVER_ERROR, message: refusal })
  }
  /** What one has typed stays, marked as not saved. Who comes back to the fields tries again. */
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
    // Nobody was known to hold it, or it is open in another tab: the fields are about to refuse what is typed.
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

  /** What could not be sent is sent as soon as it can be: nobody has to come back for it. */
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
  // Another record was selected, perhaps in the middle of a word.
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

/** What is not saved. */
interface Typed {
  changes: FormValues
  /** Why not, when it was sent. */
  refusal?: string
}

/**
 * A picker that closes gives the focus back to its field. Whoever goes on reading from there, or only calls somebody,
 * must not keep the record from his colleagues; the buttons over a text belong to the typing.
 */
function changesSomething(target: Element, before: Element | null) {
  if (target.matches('[data-self-saving] :is(a, button)')) return !!target.closest('[role=toolbar]')
  const isBack = target.closest('[data-self-saving]') && !before?.closest('[data-self-saving]')
  return !isBack || !before?.closest('[role=dialog]')
}

/** Pickers, with their search fields, lie outside of the preview. */
const isTyping = () =>
  !!document.activeElement?.matches(
    ':is(input, textarea, [contenteditable=true]):is([data-self-saving], [data-self-saving] *)',
  )

export const tellNotPossible = (reason: string) =>
  notify({ text: `${t('MASK.EDITING_NOT_POSSIBLE')} | ${reason}`, variant: 'info' })

/** Several records are only changed after a question, and not too many at once. */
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
