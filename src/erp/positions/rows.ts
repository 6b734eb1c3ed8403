import type { AnyRecord } from '../../data/request.ts'
import type { EditableRecord } from '../grid/EditableGrid.tsx'
import { isBom, isSum } from './kinds.ts'

export type Position = EditableRecord
type Positions = readonly Position[]

const keyed = (positions: Positions) => new Map(positions.map((position, index) => [position.key, index]))

/** Parts are hidden until somebody opens their bill of materials; a bill within another one has no door of its own. */
export function shownRows(positions: Positions, opened: Record<string, unknown>): Position[] {
  const closed = new Set<unknown>()
  return positions.filter((position) => {
    const isHidden = !!position.posId && closed.has(position.posId)
    if (position.id && (isHidden || (isBom(position) && !opened[position.key]))) closed.add(position.id)
    return !isHidden
  })
}

export const wholesOf = (positions: Positions): ReadonlySet<unknown> =>
  new Set(positions.flatMap(({ posId }) => posId || []))

/** How a row hangs together with the ones around it; `wholes` are the ids of those that have parts. */
export function relationOf(
  position: Position,
  next: Position | undefined,
  opened: Record<string, unknown>,
  wholes: ReadonlySet<unknown>,
) {
  // Some bills of materials only name their parts.
  if (isBom(position) && wholes.has(position.id)) return opened[position.key] ? 'open' : 'closed'
  if (position.posId) return next?.posId ? 'part' : 'lastPart'
  return undefined
}

/** Whether a row may be put in the place of another one: only single articles go into the midst of a bill of materials. */
export function canMove(positions: Positions, row: Position, target: Position, opened: Record<string, unknown>) {
  const places = keyed(positions)
  const [from, to] = [places.get(row.key)!, places.get(target.key)!]
  if (row.id && target.posId === row.id) return false
  const isOpenBom = isBom(target) && !!opened[target.key]
  if (!target.posId && !isOpenBom) return true
  if (target.posId && to > from && !positions[to + 1]?.posId) return true
  return (isOpenBom && to < from) || row.positionKind === 'STANDARD'
}

/** Before which row the moved one comes to stand; at the end when there is none. */
export function placeAt(positions: Positions, row: string, target: string, opened: Record<string, unknown>) {
  const places = keyed(positions)
  const [from, to] = [places.get(row)!, places.get(target)!]
  if (to < from) return target
  const { id } = positions[to]!
  let next = to + 1
  if (!opened[target]) while (id && positions[next]?.posId === id) next++
  return positions[next]?.key
}

/** What has to be named so that all of these go: parts go with their bill. */
export function toRemove(positions: Positions, keys: readonly string[]) {
  const chosen = positions.filter(({ key }) => keys.includes(key))
  const bills = new Set(chosen.flatMap((position) => (isBom(position) && position.id) || []))
  return {
    rows: chosen.filter(({ posId }) => !bills.has(posId)).map(({ key }) => key),
    /** More goes than one row. */
    isMany: chosen.length > 1 || chosen.some(isBom),
  }
}

/** The rows whose sums are being worked out: those that were changed, what they are part of, and every sum below. */
export function uncertainRows(positions: Positions, changed: ReadonlySet<string> = new Set()): ReadonlySet<string> {
  if (!changed.size) return changed
  const first = positions.findIndex(({ key }) => changed.has(key))
  const wholes = new Set(positions.flatMap(({ key, posId }) => (changed.has(key) && posId) || []))
  const follows = (row: Position, index: number) => wholes.has(row.id) || (index > first && isSum(row))
  return new Set([...changed, ...positions.filter(follows).map(({ key }) => key)])
}

/** The net total, where the server does not say it. */
export function calculatePositionTotals(positions: readonly AnyRecord[]) {
  const lineTotal = ({ amount = 0, discount, singlePriceNet = 0 }: AnyRecord) =>
    singlePriceNet * amount * (1 - (discount ?? 0) / 100)
  return positions.reduce((total, position, index) => {
    if (position.posId || !['STANDARD', 'STUECKLISTE'].includes(position.positionKind)) return total
    if (position.positionKind === 'STANDARD') return total + lineTotal(position)
    const end = positions.findIndex(({ posId }, other) => other > index && !posId)
    const parts = positions.slice(index + 1, end < 0 ? undefined : end)
    return total + lineTotal({ ...position, singlePriceNet: parts.reduce((sum, part) => sum + lineTotal(part), 0) })
  }, 0)
}
