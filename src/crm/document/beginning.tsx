import { createContext, type ReactNode, useMemo, useState } from 'react'
import { useRequired } from '../../lib/useRequired.ts'

/** How a new document gets its file. */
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

/** Addresses on the web and in the network; anything else is the path of a file. */
export const isLink = (path: unknown): path is string => /^(ftp|https?|ssh|wss):\/\//i.test(String(path ?? ''))

/** What people type as an address often begins with its name. */
export const asLink = (typed: string) => (!typed || isLink(typed) ? typed : `https://${typed}`)

/** What a new document is called and about, as far as its file says it. */
export function suggestedName(beginning: Beginning | undefined) {
  if (beginning?.kind === 'link') return { filePath: beginning.link, note: beginning.link }
  const name = beginning?.kind === 'file' && beginning.files.length === 1 ? beginning.files[0]!.name : ''
  return { filePath: name, note: name.replace(/\.[^.]*$/, '') }
}
