import type { AnyRecord } from '../../data/request.ts'

/**
 * The id of a checklist item. Items that were stored with a ticket have another id, and contain this one as `lookupId`.
 */
export const pointOf = ({ id, lookupId }: AnyRecord): number => lookupId ?? id

/** Only changes the clicked item: a mark can belong to an item that is no longer offered. */
export const withPoint = (marks: AnyRecord[] | null | undefined, point: AnyRecord, isChecked: boolean) => [
  ...(marks ?? []).filter((mark) => pointOf(mark) !== point.id),
  ...(isChecked ? [point] : []),
]

/** The items that were checked and unchecked since the last save. */
export function checkListChanges(now: AnyRecord[] | null | undefined, stored: AnyRecord[] | null | undefined) {
  if (!now) return {}
  const [ticked, before] = [now, stored ?? []].map((list) => list.map(pointOf))
  return {
    check: ticked!.filter((point) => !before!.includes(point)),
    uncheck: before!.filter((point) => !ticked!.includes(point)),
  }
}
