import { type KeyboardEvent, useState } from 'react'
import { inlinePicturesArrived } from '../../data/inlinePictures.ts'
import { isCtrlEnter } from '../../lib/keys.ts'
import { useLatest } from '../../lib/useLatest.ts'
import { isCommentEmpty } from './unsentComments.ts'

/**
 * Sends a text after its pictures are uploaded. The editor stays open until then, because each upload changes the text.
 * `keys` are the props of the element around the editor: Ctrl+Enter sends the text, not the form around it.
 */
export function useSending(text: string, deliver: (text: string) => Promise<void>) {
  const latest = useLatest(text)
  const [step, setStep] = useState<'pictures' | 'text'>()
  const send = async () => {
    setStep('pictures')
    if (await inlinePicturesArrived()) {
      setStep('text')
      await deliver(latest.current)
    }
    setStep(undefined)
  }
  const sendWithKeys = (event: KeyboardEvent) => {
    if (!isCtrlEnter(event)) return
    event.preventDefault()
    event.stopPropagation()
    const { currentTarget: place } = event
    if (!step && !isCommentEmpty(text)) void send().then(() => setTimeout(() => returnFocus(place)))
  }
  const keys = { 'data-sends-itself': '', 'data-keeps-text': '', onKeyDownCapture: sendWithKeys }
  return { send, isSending: !!step, isClosed: step === 'text', keys }
}

/** Returns the focus to the editor, which has closed, for the next text. Not if the user has moved it elsewhere. */
function returnFocus(place: Element) {
  if (document.activeElement?.contains(place)) place.querySelector<HTMLElement>('[contenteditable=true]')?.focus()
}
