import { useState } from 'react'
import { inlinePicturesArrived } from '../../data/inlinePictures.ts'
import { useLatest } from '../../lib/useLatest.ts'

/** Sends a text with the pictures that are still on their way into it: until then its editor stays open for them. */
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
