import { createContext, type ReactNode, use, useMemo, useState, useSyncExternalStore } from 'react'
import { invariant } from '../../lib/invariant.ts'
import { useRequired } from '../../lib/useRequired.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import type { DraftCopy } from './draftCopy.ts'

interface Holder {
  /** Undefined until the server has made the copy, and while another user has locked the document. */
  draft?: DraftCopy
  hold: (draft?: DraftCopy) => void
  /** The place for the total and the button that adds a position, in the button bar of phones. */
  foot: HTMLElement | null
  holdFoot: (foot: HTMLElement | null) => void
}
const DraftContext = createContext<(Holder & { kind?: DocumentKind }) | undefined>(undefined)

/** Provides the server's copy to the form that edits it. `kind` is set for documents with positions. */
export function DraftProvider({ kind, children }: { kind?: DocumentKind; children: ReactNode }) {
  const [draft, hold] = useState<DraftCopy>()
  const [foot, holdFoot] = useState<HTMLElement | null>(null)
  const holder = useMemo(() => ({ kind, draft, hold, foot, holdFoot }), [kind, draft, foot])
  return <DraftContext value={holder}>{children}</DraftContext>
}

export const useDraftHolder = () => useRequired(DraftContext, 'useDraftHolder must be used within a <DraftProvider>')

/** Like `useDraftHolder`, for documents with positions: also returns the kind of document. */
export function useDraftCopy() {
  const holder = use(DraftContext)
  invariant(holder?.kind, 'useDraftCopy must be used within a <DraftProvider kind="…">')
  return holder as Holder & { kind: DocumentKind }
}

/** Subscribes to one value of the copy: `useDraft(({ rows }) => rows)`. Returns undefined without a copy. */
export function useDraft<T>(read: (draft: DraftCopy) => T): T | undefined {
  const { draft } = useDraftHolder()
  return useSyncExternalStore(draft?.subscribe ?? neverChanges, () => draft && read(draft))
}
const neverChanges = () => () => {}
