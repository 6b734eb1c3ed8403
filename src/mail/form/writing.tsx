import { createContext, type ReactNode, type RefObject, use, useMemo, useRef, useState } from 'react'
import type { Editor } from '../../ui/richText/kit.ts'

interface Writing {
  /** A template or signature is being inserted. The mail cannot be sent until it is complete. */
  isWriting: boolean
  during: <T>(work: Promise<T>) => Promise<T>
  editor: RefObject<Editor | undefined>
}

const WritingContext = createContext<Writing>({
  isWriting: false,
  during: (work) => work,
  editor: { current: undefined },
})
export const useWriting = () => use(WritingContext)

/** Tells the text editor and the buttons above it whether a template or signature is loading. */
export function WritingProvider({ children }: { children: ReactNode }) {
  const [running, setRunning] = useState(0)
  const editor = useRef<Editor>(undefined)
  const writing = useMemo<Writing>(
    () => ({
      editor,
      isWriting: running > 0,
      during: (work) => {
        setRunning((count) => count + 1)
        return work.finally(() => setRunning((count) => count - 1))
      },
    }),
    [running],
  )
  return <WritingContext value={writing}>{children}</WritingContext>
}
