import { createContext, type ReactNode, useMemo, useState } from 'react'
import { useRequired } from '../../lib/useRequired.ts'

/** The source of a new document's file. */
type Beginning = { kind: 'file'; files: readonly File[] } | { kind: 'link'; link: string } | { kind: 'template' }

interface State {
  beginning?: Beginning
  begin: (beginning: Beginning) => void
}
const BeginningContext = createContext<State | undefined>(undefined)

export function BeginningProvider({ children }: { children: ReactNode }) {
  const [beginning, begin] = useState<Beginning>()
  return <BeginningContext value={useMemo(() => ({ beginning, begin }), [beginning])}>{children}</BeginningContext>
}

export const useBeginning = () =>
  useRequired(BeginningContext, 'useBeginning must be used within a <BeginningProvider>')

/** Whether a path is a URL. Other paths are those of files. */
export const isLink = (path: unknown): path is string => /^(ftp|https?|ssh|wss):\/\//i.test(String(path ?? ''))

/** Adds "https://" to an address without a scheme. */
export const asLink = (typed: string) => (!typed || isLink(typed) ? typed : `https://${typed}`)

/** The initial path and title of a new document, derived from its source. */
export function suggestedName(beginning: Beginning | undefined) {
  if (beginning?.kind === 'link') return { filePath: beginning.link, note: beginning.link }
  const name = beginning?.kind === 'file' && beginning.files.length === 1 ? beginning.files[0]!.name : ''
  return { filePath: name, note: name.replace(/\.[^.]*$/, '') }
}
