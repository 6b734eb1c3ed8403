import { createContext, type ReactNode, use, useMemo, useState, useSyncExternalStore } from 'react'
import { invariant } from '../../lib/invariant.ts'
import { useRequired } from '../../lib/useRequired.ts'
import type { DocumentKind } from '../../model/documentKinds.ts'
import type { Draft } from './draft.ts'

interface DraftState {
  /** Undefined until the server has created the draft, and while another user has locked the document. */
  draft?: Draft
  hold: (draft?: Draft) => void
  /** The place for the total and the button that adds a position, in the button bar of phones. */
  foot: HTMLElement | null
  holdFoot: (foot: HTMLElement | null) => void
}
const DraftContext = createContext<(DraftState & { kind?: DocumentKind }) | undefined>(undefined)

/** Provides the draft to the form that edits it. `kind` is set for documents with positions. */
export function DraftProvider({ kind, children }: { kind?: DocumentKind; children: ReactNode }) {
  const [draft, hold] = useState<Draft>()
  const [foot, holdFoot] = useState<HTMLElement | null>(null)
  const holder = useMemo(() => ({ kind, draft, hold, foot, holdFoot }), [kind, draft, foot])
  return <DraftContext value={holder}>{children}</DraftContext>
}

export const useDraftContext = () => useRequired(DraftContext, 'useDraftContext must be used within a <DraftProvider>')

/** Like `useDraftContext`, for documents with positions: also returns the kind of document. */
export function useDocumentContext() {
  const holder = use(DraftContext)
  invariant(holder?.kind, 'useDocumentContext must be used within a <DraftProvider kind="…">')
  return holder as DraftState & { kind: DocumentKind }
}

/** Subscribes to one value of the draft: `useDraftValue(({ rows }) => rows)`. Returns undefined without a draft. */
export function useDraftValue<T>(read: (draft: Draft) => T): T | undefined {
  const { draft } = useDraftContext()
  return useSyncExternalStore(draft?.subscribe ?? neverChanges, () => draft && read(draft))
}
const neverChanges = () => () => {}
