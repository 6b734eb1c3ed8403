import { headFields } from '../documentShapes.ts'
import { useDraftCopy } from '../draft.tsx'

/** Returns a function that tells whether the kind of the open document has a field. */
export function useHas() {
  const { kind } = useDraftCopy()
  return (field: string) => field in headFields[kind]
}
