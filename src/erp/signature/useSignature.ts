import { useWatch } from 'react-hook-form'
import type { AnyRecord } from '../../data/request.ts'
import { useDocumentContext, useDraftValue } from '../document/DraftContext.tsx'

/** The signature of the open document, including an unsaved one. */
export function useSignature(): AnyRecord | null {
  const { draft } = useDocumentContext()
  const ours = useDraftValue(({ signature }) => signature) ?? null
  const theirs = useWatch({ name: 'signature' })
  return draft ? ours : theirs
}
