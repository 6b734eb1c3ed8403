import type { AnyRecord } from '../../data/request.ts'

/** The id of a checklist item. `lookupId` is set in items stored with a ticket, whose own id is another one. */
export const pointOf = ({ id, lookupId }: AnyRecord): number => lookupId ?? id

/** The items that were checked and unchecked since the last save. */
export function checkListChanges(now: AnyRecord[] | null | undefined, stored: AnyRecord[] | null | undefined) {
  if (!now) return {}
  const [ticked, before] = [now, stored ?? []].map((list) => list.map(pointOf))
  return {
    check: ticked!.filter((point) => !before!.includes(point)),
    uncheck: before!.filter((point) => !ticked!.includes(point)),
  }
}
