import { useState } from 'react'
import { inlinePicturesArrived } from '../../data/inlinePictures.ts'
import { useLatest } from '../../lib/useLatest.ts'

/**
 * Sends a text after its pictures are uploaded. The editor stays open until then, because each upload changes the text.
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
  return { send, isSending: !!step, isClosed: step === 'text' }
}
