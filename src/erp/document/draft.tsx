import { createContext, type ReactNode, use, useMemo, useState, useSyncExternalStore } from 'react'
import { invariant } from '../../lib/invariant.ts'
import { useRequired } from '../../lib/useRequired.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import type { DraftCopy } from './draftCopy.ts'

interface Holder {
  /** Absent until the server has made it, and for good while somebody else holds the document. */
  draft?: DraftCopy
  hold: (draft?: DraftCopy) => void
}
const DraftContext = createContext<(Holder & { kind?: DocumentKind }) | undefined>(undefined)

/** Stands around a form that works on a copy: its source fills it, its sections change it. Documents with positions say of which kind they are. */
export function DraftProvider({ kind, children }: { kind?: DocumentKind; children: ReactNode }) {
  const [draft, hold] = useState<DraftCopy>()
  return <DraftContext value={useMemo(() => ({ kind, draft, hold }), [kind, draft])}>{children}</DraftContext>
}

/** The copy on which the open form works. */
export const useDraftHolder = () => useRequired(DraftContext, 'useDraftHolder must be used within a <DraftProvider>')

/** The same for a document with positions, and the kind of document it is. */
export function useDraftCopy() {
  const holder = use(DraftContext)
  invariant(holder?.kind, 'useDraftCopy must be used within a <DraftProvider kind="…">')
  return holder as Holder & { kind: DocumentKind }
}

/** One thing of the copy, drawn again when that one changes: `useDraft(({ rows }) => rows)`. Without a copy undefined. */
export function useDraft<T>(read: (draft: DraftCopy) => T): T | undefined {
  const { draft } = useDraftHolder()
  return useSyncExternalStore(draft?.subscribe ?? neverChanges, () => draft && read(draft))
}
const neverChanges = () => () => {}
