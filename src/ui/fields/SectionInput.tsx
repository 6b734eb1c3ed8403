import { type FocusEvent, type KeyboardEvent, type ReactNode, type Ref, useLayoutEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { useT } from '../../i18n/texts.ts'
import { isPressed, mergeRefs, rightEndOfText } from '../../lib/dom.ts'
import { isWindowChange } from './fieldEntry.ts'
import { LabeledInput, type LabeledInputProps } from './LabeledInput.tsx'
import { useOpenEntry } from './openEntry.ts'
import css from './SectionInput.module.css'
import { hasSections, type SectionFormat, sectionAt, sectionRange } from './sectionFormat.ts'
import { completed, pressKey, readInstead, readPasted, type SectionState, settledText } from './typedKeys.ts'

export interface EndedKeys {
  keys: string
  /** What has ended them: a blank, Tab, a click into the field, or that the user leaves it. */
  by: ' ' | 'Tab' | 'click' | 'leaving'
  /** The text that the field would have if the user left it now. */
  text: string
  /** Returns the text that the field would have with other keys. */
  read: (keys: string) => string
}

export interface SectionInputProps
  extends Omit<LabeledInputProps, 'value' | 'defaultValue' | 'onChange' | 'ref' | 'children'> {
  /** The field of the form, if a hidden input contains its value. */
  fieldName?: string
  value?: string
  /** Called with complete and valid texts, or with the value from before the visit if the user leaves another text. */
  onChange?: (event: { target: { value: string } }) => void
  /** Called when the typed keys end. Returns whether another field has taken them or the focus. */
  onKeysEnd?: (typed: EndedKeys) => boolean
  /** A text that is not valid, kept by the form. It is marked until the next visit, which can correct it. */
  wrongText?: string
  /** Receives the text that the user leaves if it is not valid, or an empty one if they have removed `wrongText`. */
  onWrongText?: (text: string) => void
  ref?: Ref<HTMLInputElement>
}

interface Props extends SectionInputProps {
  format: SectionFormat
  /**
   * The panel of the field. Receives the value that the field would have if the user left it now, so that a click into the
   * panel does not change it, and a function that replaces the typed text with a chosen one.
   */
  children?: (value: string, choose: (text: string) => void) => ReactNode
}

interface Draft extends SectionState {
  /** The value at the start of the draft. */
  base: string
  /** The value at the start of the visit. It returns if the user leaves a text that is not valid. */
  before: string
  /** The user has typed digits, not only deleted some. */
  isTyped?: boolean
  /** The user has clicked behind the text: what they type replaces all of it, but Backspace removes its end. */
  isBehind?: boolean
  /** The user has left the field with a text that is not valid. */
  isWrong?: boolean
}

/**
 * A field with sections of digits, one of which is always selected. An invalid entry stays and is marked when the user
 * leaves the field.
 */
export function SectionInput({
  format,
  fieldName,
  value = '',
  onChange,
  onFocus,
  onBlur,
  onClear,
  onKeyDown,
  onKeysEnd,
  wrongText,
  onWrongText,
  classes,
  error,
  ref,
  children,
  ...field
}: Props) {
  const t = useT()
  const input = useRef<HTMLInputElement>(null)
  /** After "select all", the next key replaces the whole text, whichever section was selected. */
  const isAllSelected = useRef(false)
  const [ownDraft, setDraft] = useState<Draft>()
  const start = (section = 0): Draft => ({
    text: value || format.blank,
    section,
    isFinished: false,
    base: value,
    before: value,
  })
  /** The draft after the form has set another value. Keys that are not in the value yet stay. */
  const withValue = (draft: Draft): Draft | undefined => {
    if (draft.text === value) return { ...draft, base: value }
    if (draft.isWrong) return undefined
    const { typed } = draft
    if (!typed?.keys || completed(format, draft) === draft.base) return start(draft.section)
    const text = value || format.blank
    const entry = format.read(text, typed.section, typed.keys)
    return { ...start(draft.section), ...entry, typed: { ...typed, text, correction: undefined }, isTyped: true }
  }
  const draft = ownDraft ?? (wrongText ? { ...start(), text: wrongText, isWrong: true } : undefined)
  const mistake = draft?.isWrong ? t('ERROR.INVALID_VALUE') : ''
  if (draft && draft.base !== value) setDraft(withValue(draft))
  // Words such as "next week" are only shown when the user leaves.
  const typedText = draft && settledText(format, draft)
  useOpenEntry(
    { ...field, name: fieldName ?? field.name },
    typedText === (value || format.blank) ? undefined : typedText,
    { mistake },
  )

  useLayoutEffect(() => {
    const field = input.current
    // While the mouse is pressed, the browser places the caret. The click then selects the section there.
    if (!ownDraft || !field || document.activeElement !== field || isPressed(field)) return
    const { text, section, typed } = ownDraft
    const { start, end } = hasSections(format, text)
      ? sectionRange(format, section)
      : { start: typed ? text.length : 0, end: text.length }
    field.setSelectionRange(start, end)
  }, [ownDraft, format])

  const press = (key: string) => {
    // After a click or a second visit, a text that could not be read is selected as a whole.
    const isUnread = !!draft && !draft.typed && !hasSections(format, draft.text)
    const isAnew = (isAllSelected.current || isUnread) && /^(.|Backspace|Delete)$/u.test(key)
    isAllSelected.current = false
    const now = isAnew ? { ...start(), text: format.blank } : (draft ?? start())
    const last = format.blank.split(format.splitter).length - 1
    const before = now.isBehind && key === 'Backspace' ? { ...now, section: last } : now
    const next = isAnew && key === 'Delete' ? before : pressKey(format, before, key)
    if (!next) return false
    const isTyped = draft?.isTyped || (next.text !== before.text && key !== 'Backspace' && key !== 'Delete')
    setDraft({ ...next, base: value, before: draft ? draft.before : value, isTyped, isBehind: false })
    // After a click on the year, "2012" can be the beginning of "20122027".
    const isPart = !format.isAmount && !!next.typed?.section && next.typed.clicked !== undefined
    if (next.isFinished && !isPart && next.text !== value && format.isValid(next.text))
      onChange?.({ target: { value: next.text } })
    return true
  }

  const endKeys = (by: EndedKeys['by']) => {
    const typed = draft ?? start()
    const text = completed(format, typed)
    const isTaken = !!onKeysEnd?.({
      keys: wholeKeys(typed),
      by,
      text,
      read: (keys) => readInstead(format, typed, keys),
    })
    // The field has no draft if it has lost the focus.
    if (isTaken) setDraft((now) => now && start())
    return isTaken
  }
  /** All keyboards use this, whether they send key names or only characters. Returns whether the field has used the key. */
  const enter = (key: string) => {
    if ((key === ' ' || key === 'Tab') && endKeys(key)) return true
    // Between typed digits, a blank separates them: "5. 1. 27". Alone it opens the panel.
    return (key !== ' ' || !!draft?.typed) && press(key)
  }

  /** The stored value returns if the user has only emptied one of its sections. */
  const isEmptied = ({ text, isTyped }: Draft) => !!value && !isTyped && text.includes('_')

  const leave = (event: FocusEvent<HTMLInputElement>) => {
    if (isWindowChange(event)) return onBlur?.(event)
    isAllSelected.current = false
    setDraft(undefined)
    const text = draft && !endKeys('leaving') && completed(format, draft)
    if (text && text !== start().text) {
      if (text === format.blank && onClear) onClear(event.currentTarget)
      else if (format.isValid(text)) onChange?.({ target: { value: text } })
      else {
        if (draft.before !== value) onChange?.({ target: { value: draft.before } })
        if (text !== format.blank && !isEmptied({ ...draft, text })) {
          setDraft({ ...draft, text, base: draft.before, isWrong: true })
          if (text !== wrongText) onWrongText?.(text)
        }
      }
    } else if (text && wrongText) onWrongText?.('')
    onBlur?.(event)
  }

  const valueIfLeft = () => {
    if (!draft) return value
    const text = completed(format, draft)
    return format.isValid(text) ? text : draft.before
  }
  const choose = (text: string) => {
    // The focus can return to the field at once, which continues with the typed text.
    flushSync(() => setDraft(undefined))
    onChange?.({ target: { value: text } })
  }

  const paste = (pasted: string) => {
    const text = readPasted(format, pasted, value || format.blank)
    if (!text || field.readOnly) return
    setDraft({ ...(draft ?? start()), text, typed: undefined, base: value })
    if (text !== value) onChange?.({ target: { value: text } })
  }

  return (
    <LabeledInput
      {...field}
      ref={mergeRefs(input, ref)}
      type="text"
      inputMode={field.inputMode ?? 'numeric'}
      autoComplete="off"
      classes={{ ...classes, input: `${css.input} ${classes?.input ?? ''}` }}
      value={draft?.text ?? value}
      error={mistake || error}
      onClear={
        onClear &&
        ((element) => {
          setDraft(undefined)
          onClear(element)
        })
      }
      onFocus={(event) => {
        if (isWindowChange(event)) return
        setDraft(draft ? { ...draft, section: 0, typed: undefined, undo: undefined, isWrong: false } : start())
        onFocus?.(event)
      }}
      onBlur={leave}
      inputOnClick={({ currentTarget, clientX }) => {
        isAllSelected.current = false
        const caret = currentTarget.selectionStart ?? 0
        const isBeside = caret === format.blank.length && clientX > rightEndOfText(currentTarget)
        const isEmpty = !/\d/.test(currentTarget.value)
        const clicked = isBeside || isEmpty ? 0 : sectionAt(format, caret)
        const base = (!endKeys('click') && draft) || start()
        const text = settledText(format, base)
        setDraft({ ...base, text, section: clicked, typed: undefined, undo: undefined, clicked, isBehind: isBeside })
      }}
      onKeyDown={(event: KeyboardEvent<HTMLInputElement>) => {
        onKeyDown?.(event)
        const isShortcut = event.ctrlKey || event.metaKey || event.altKey || (event.shiftKey && event.key === 'Tab')
        if (isShortcut && event.key.toLowerCase() === 'a') isAllSelected.current = !event.altKey
        if (!isShortcut && !field.readOnly && !event.defaultPrevented && enter(event.key)) event.preventDefault()
      }}
      onPaste={(event) => {
        event.preventDefault()
        paste(event.clipboardData.getData('text'))
      }}
      // Touch keyboards send no key names. Reads the typed character from the change of the text instead.
      onChange={({ nativeEvent }) => {
        const { inputType, data } = nativeEvent as InputEvent
        // Touch keyboards also offer a copied text and insert it as a whole.
        if (inputType === 'insertText' && data && data.length > 1) return paste(data)
        const isTyped = inputType === 'insertText' || inputType === 'insertCompositionText'
        const key = inputType === 'deleteContentBackward' ? 'Backspace' : isTyped ? data?.at(-1) : undefined
        if (!key || !enter(key)) setDraft(draft && { ...draft })
      }}
    >
      {children?.(valueIfLeft(), choose)}
    </LabeledInput>
  )
}

/** The keys that can be a whole text. Those after an arrow key, such as corrected minutes, only belong to their section. */
const wholeKeys = ({ typed }: SectionState) =>
  typed && (!typed.section || typed.clicked !== undefined) ? typed.keys : ''
