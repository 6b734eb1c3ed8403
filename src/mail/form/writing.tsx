import { createContext, type ReactNode, use, useMemo, useState } from 'react'

interface Writing {
  /** The program is writing a part of the text: the mail must not leave before. */
  isWriting: boolean
  during: <T>(work: Promise<T>) => Promise<T>
}

const WritingContext = createContext<Writing>({ isWriting: false, during: (work) => work })
export const useWriting = () => use(WritingContext)

/** Knows, for the text and the buttons above it, whether a template or a signature is on its way. */
export function WritingProvider({ children }: { children: ReactNode }) {
  const [running, setRunning] = useState(0)
  const writing = useMemo<Writing>(
    () => ({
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
