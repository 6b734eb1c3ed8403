import { type KeyboardEvent, useState } from 'react'
import { flushSync } from 'react-dom'
import { inlinePicturesArrived } from '../../data/inlinePictures.ts'
import { isCtrlEnter } from '../../lib/keys.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { keepTyped } from '../../ui/fields/keepTyped.ts'
import { isCommentEmpty } from './unsentComments.ts'

/**
 * Sends a text after its pictures are uploaded. The editor stays open until then, because each upload changes the text.
 * `keys` are the props of the element around the editor: Ctrl+Enter sends the text, not the form around it. `keepRest`
 * receives what the user has typed meanwhile, if they have left the editor.
 */
export function useSending(
  text: string,
  deliver: (text: string) => Promise<void>,
  keepRest: (typed: string) => void = () => {},
) {
  const latest = useLatest(text)
  const [step, setStep] = useState<'pictures' | 'text'>()
  const send = async (place?: Element) => {
    setStep('pictures')
    if (await inlinePicturesArrived()) {
      // The closed editor takes no keys, but the user may already be typing the next text.
      const typed = place?.contains(document.activeElement) ? keepTyped({ isInField: true }) : undefined
      setStep('text')
      await deliver(latest.current)
      if (typed)
        setTimeout(() => {
          const isBack = returnFocus(place!)
          // A click elsewhere has ended it.
          const rest = isBack && !typed.signal.aborted ? '' : typed.take()
          if (rest) keepRest(rest)
        })
    }
    // Renders immediately, so that the editor can receive the focus.
    flushSync(() => setStep(undefined))
  }
  const sendWithKeys = (event: KeyboardEvent) => {
    if (!isCtrlEnter(event)) return
    event.preventDefault()
    event.stopPropagation()
    const { currentTarget: place } = event
    if (!step && !isCommentEmpty(text)) void send(place)
  }
  const keys = { 'data-sends-itself': '', 'data-keeps-text': '', onKeyDownCapture: sendWithKeys }
  return { send: () => send(), isSending: !!step, isClosed: step === 'text', keys }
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
