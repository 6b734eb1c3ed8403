import { createContext, type ReactNode, use, useMemo, useState, useSyncExternalStore } from 'react'
import { invariant } from '../../lib/invariant.ts'
import type { DocumentKind } from './documentKinds.ts'
import type { DraftCopy } from './draftCopy.ts'

interface Holder {
  kind: DocumentKind
  /** Absent until the server has made it, and for good while somebody else holds the document. */
  draft?: DraftCopy
  hold: (draft?: DraftCopy) => void
}
const DraftContext = createContext<Holder | undefined>(undefined)

/** Stands around the form of a document: its source fills it, its sections work on it. */
export function DraftProvider({ kind, children }: { kind: DocumentKind; children: ReactNode }) {
  const [draft, hold] = useState<DraftCopy>()
  return <DraftContext value={useMemo(() => ({ kind, draft, hold }), [kind, draft])}>{children}</DraftContext>
}

/** The copy on which the open form works, and the kind of document it is. */
export function useDraftCopy() {
  const holder = use(DraftContext)
  invariant(holder, 'useDraftCopy must be used within a <DraftProvider>')
  return holder
}

/** One thing of the copy, drawn again when that one changes: `useDraft(({ rows }) => rows)`. Without a copy undefined. */
export function useDraft<T>(read: (draft: DraftCopy) => T): T | undefined {
  const { draft } = useDraftCopy()
  return useSyncExternalStore(draft?.subscribe ?? neverChanges, () => draft && read(draft))
}
const neverChanges = () => () => {}
