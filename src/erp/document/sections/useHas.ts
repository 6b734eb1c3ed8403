import { useDocumentContext } from '../DraftContext.tsx'
import { headFields } from '../documentShapes.ts'

/** Returns a function that tells whether the kind of the open document has a field. */
export function useHas() {
  const { kind } = useDocumentContext()
  return (field: string) => field in headFields[kind]
}
