import { type KeyboardEvent, type MouseEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { inlinePicturesArrived } from '../../data/inlinePictures.ts'
import { isCtrlEnter } from '../../lib/keys.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { type Keeper, keepTyped } from '../../ui/fields/keepTyped.ts'
import { isCommentEmpty } from './unsentComments.ts'

/**
 * Sends a text after its pictures are uploaded. The editor stays open until then, because each upload changes the text.
 * `place` are the props of the element around the editor: Ctrl+Enter sends the text, not the form around it. `keepRest`
 * receives what the user has typed meanwhile, if they have left the editor.
 */
export function useSending(text: string, deliver: (text: string) => Promise<void>, keepRest: (typed: string) => void) {
  const latest = useLatest(text)
  const element = useRef<HTMLDivElement>(null)
  const next = useRef<Keeper>(undefined)
  const [step, setStep] = useState<'pictures' | 'text'>()
  /** The closed editor takes no keys, but the user may already be typing the next text. */
  const keepNext = () => {
    next.current = keepTyped({ before: next.current?.take(), isInField: true })
  }
  const send = async () => {
    const place = element.current!
    setStep('pictures')
    if (await inlinePicturesArrived()) {
      if (place.querySelector('[contenteditable=true]:focus')) keepNext()
      setStep('text')
      await deliver(latest.current)
      setTimeout(() => {
        const typed = next.current
        next.current = undefined
        if (!typed) return
        const isBack = returnFocus(place)
        // A click elsewhere has ended it.
        const rest = isBack && !typed.signal.aborted ? '' : typed.take()
        if (rest) keepRest(rest)
      })
    }
    // Renders immediately, so that the editor can receive the focus.
    flushSync(() => setStep(undefined))
  }
  const onKeyDownCapture = (event: KeyboardEvent) => {
    if (!isCtrlEnter(event)) return
    event.preventDefault()
    event.stopPropagation()
    if (!step && !isCommentEmpty(text)) void send()
  }
  /** The user clicks into the closed editor to type the next text. */
  const onMouseDownCapture = (event: MouseEvent) => {
    if (step !== 'text' || (event.target as Element).closest('button')) return
    event.preventDefault()
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    keepNext()
  }
  const place = { ref: element, 'data-sends-itself': '', 'data-keeps-text': '', onKeyDownCapture, onMouseDownCapture }
  return { send, isSending: !!step, isClosed: step === 'text', place }
}

/**
 * Returns the focus to the editor, which has closed, for the next text. Returns false if the editor is gone or the user
 * has moved the focus elsewhere.
 */
function returnFocus(place: Element) {
  const editor = document.activeElement?.contains(place) && place.querySelector<HTMLElement>('[contenteditable=true]')
  if (editor) editor.focus()
  return !!editor
}
