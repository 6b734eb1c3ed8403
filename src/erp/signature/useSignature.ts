import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../../data/request.ts'
import { useDraft, useDraftCopy } from '../document/draft.tsx'

/** The signature under the document that is open, as the next save will leave it. */
export function useSignature(): AnyRecord | null {
  const { draft } = useDraftCopy()
  const ours = useDraft(({ signature }) => signature) ?? null
  const theirs = useWatch({ name: 'signature' })
  return draft ? ours : theirs
}
