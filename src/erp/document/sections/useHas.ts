import { headFields } from '../documentKinds.ts'
import { useDraftCopy } from '../draft.tsx'

/** Says which fields the kind of the open document has. */
export function useHas() {
  const { kind } = useDraftCopy()
  return (field: string) => field in headFields[kind]
}
