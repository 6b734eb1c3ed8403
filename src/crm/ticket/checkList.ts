import type { AnyRecord } from '../../data/request.ts'

/** A point of the list as such, or a mark of it that was stored with a ticket. */
export const pointOf = ({ id, lookupId }: AnyRecord): number => lookupId ?? id

/** Which points were ticked and unticked since the ticket was stored. */
export function checkListChanges(now: AnyRecord[] | null | undefined, stored: AnyRecord[] | null | undefined) {
  if (!now) return {}
  const [ticked, before] = [now, stored ?? []].map((list) => list.map(pointOf))
  return {
    check: ticked!.filter((point) => !before!.includes(point)),
    uncheck: before!.filter((point) => !ticked!.includes(point)),
  }
}
