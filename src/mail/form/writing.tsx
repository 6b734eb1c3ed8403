import { createContext, type ReactNode, type RefObject, use, useMemo, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import type { Editor } from '../../ui/richText/kit.ts'

interface Writing {
  /** A template or signature is being inserted. The mail cannot be sent until it is complete. */
  isWriting: boolean
  during: <T>(work: Promise<T>) => Promise<T>
  /** The mail is being sent. It cannot be changed meanwhile: later words would not be part of it. */
  isSending: boolean
  whileSending: (work: Promise<unknown>) => Promise<void>
  editor: RefObject<Editor | undefined>
}

const WritingContext = createContext<Writing>({
  isWriting: false,
  during: (work) => work,
  isSending: false,
  whileSending: async (work) => {
    await work
  },
  editor: { current: undefined },
})
export const useWriting = () => use(WritingContext)

/** Tells the text editor and the buttons above it whether a template or signature is loading. */
export function WritingProvider({ children }: { children: ReactNode }) {
  const [running, setRunning] = useState(0)
  const [isSending, setSending] = useState(false)
  const editor = useRef<Editor>(undefined)
  const writing = useMemo<Writing>(
    () => ({
      editor,
      isWriting: running > 0,
      during: (work) => {
        setRunning((count) => count + 1)
        return work.finally(() => setRunning((count) => count - 1))
      },
      isSending,
      whileSending: async (work) => {
        const focused = document.activeElement as HTMLElement | null
        setSending(true)
        try {
          await work
        } finally {
          flushSync(() => setSending(false))
          // After a refusal, the user continues where they were. Meanwhile the dialog has the focus.
          if (focused && document.activeElement?.contains(focused)) focused.focus()
        }
      },
    }),
    [running, isSending],
  )
  return <WritingContext value={writing}>{children}</WritingContext>
}
