import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../../data/request.ts'
import { useDraft, useDraftCopy } from '../document/draft.tsx'

/** The signature of the open document, including an unsaved one. */
export function useSignature(): AnyRecord | null {
  const { draft } = useDraftCopy()
  const ours = useDraft(({ signature }) => signature) ?? null
  const theirs = useWatch({ name: 'signature' })
  return draft ? ours : theirs
}
