import { createContext, type ReactNode, use, useMemo, useState } from 'react'

interface Writing {
  /** A template or signature is being inserted. The mail cannot be sent until it is complete. */
  isWriting: boolean
  during: <T>(work: Promise<T>) => Promise<T>
}

const WritingContext = createContext<Writing>({ isWriting: false, during: (work) => work })
export const useWriting = () => use(WritingContext)

/** Tells the text editor and the buttons above it whether a template or signature is loading. */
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
