import type { AnyRecord } from '../../data/request.ts'
import type { EditableRecord } from '../grid/EditableGrid.tsx'
import { isBom, isSum } from './positionKinds.ts'

/** `searchText`: what the user has typed to find the article. Set until it is found. */
export type Position = EditableRecord
type Positions = readonly Position[]

/** The row in which the user chooses the content of a new position. It is never sent to the server. */
export const placeholder: Position = { key: 'new', positionKind: 'TEXTZEILE', isPlaceholder: true }

const keyed = (positions: Positions) => new Map(positions.map((position, index) => [position.key, index]))

/** Hides the parts of closed bills of materials. A bill of materials within another cannot be opened by itself. */
export function shownRows(positions: Positions, opened: Record<string, unknown>): Position[] {
  const closed = new Set<unknown>()
  return positions.filter((position) => {
    const isHidden = !!position.posId && closed.has(position.posId)
    if (position.id && (isHidden || (isBom(position) && !opened[position.key]))) closed.add(position.id)
    return !isHidden
  })
}

/** Adds the bills of materials with a part that the server refuses, so that the user sees the reason. */
export function withRefused(
  opened: Record<string, boolean>,
  positions: Positions,
  refused: ReadonlyMap<string, unknown>,
) {
  const wholes = new Set(positions.flatMap(({ key, posId }) => (refused.has(key) && posId) || []))
  const keys = positions.flatMap(({ id, key }) => (wholes.has(id) ? key : []))
  return keys.length ? { ...opened, ...Object.fromEntries(keys.map((key) => [key, true])) } : opened
}

export const wholesOf = (positions: Positions): ReadonlySet<unknown> =>
  new Set(positions.flatMap(({ posId }) => posId || []))

/** How a row relates to its neighbours. `wholes` are the ids of rows that have parts. */
export function relationOf(
  position: Position,
  next: Position | undefined,
  opened: Record<string, unknown>,
  wholes: ReadonlySet<unknown>,
) {
  // Some bills of materials name their parts only in the text and have no rows for them.
  if (isBom(position) && wholes.has(position.id)) return opened[position.key] ? 'open' : 'closed'
  if (position.posId) return next?.posId ? 'part' : 'lastPart'
  return undefined
}

/** Whether a row can take the place of another. Only single articles can be moved into a bill of materials. */
export function canMove(positions: Positions, row: Position, target: Position, opened: Record<string, unknown>) {
  const places = keyed(positions)
  const [from, to] = [places.get(row.key)!, places.get(target.key)!]
  if (row.id && target.posId === row.id) return false
  const isOpenBom = isBom(target) && !!opened[target.key]
  if (!target.posId && !isOpenBom) return true
  if (target.posId && to > from && !positions[to + 1]?.posId) return true
  return (isOpenBom && to < from) || row.positionKind === 'STANDARD'
}

/** The row before which the moved row is inserted; undefined for the end. */
export function placeAt(positions: Positions, row: string, target: string, opened: Record<string, unknown>) {
  const places = keyed(positions)
  const [from, to] = [places.get(row)!, places.get(target)!]
  if (to < from) return target
  const { id } = positions[to]!
  let next = to + 1
  if (!opened[target]) while (id && positions[next]?.posId === id) next++
  return positions[next]?.key
}

/** The rows to name in the request: the server removes parts with their bill of materials. */
export function toRemove(positions: Positions, keys: readonly string[]) {
  const chosen = positions.filter(({ key }) => keys.includes(key))
  const bills = new Set(chosen.flatMap((position) => (isBom(position) && position.id) || []))
  return {
    rows: chosen.filter(({ posId }) => !bills.has(posId)).map(({ key }) => key),
    /** Whether the user must confirm it. A bill of materials counts as many rows, although its parts may have none. */
    isMany: chosen.length > 1 || chosen.some(isBom),
  }
}

/** The rows whose sums are being calculated: changed rows, their bills of materials and all sums below. */
export function uncertainRows(positions: Positions, changed: ReadonlySet<string> = new Set()): ReadonlySet<string> {
  if (!changed.size) return changed
  const first = positions.findIndex(({ key }) => changed.has(key))
  const wholes = new Set(positions.flatMap(({ key, posId }) => (changed.has(key) && posId) || []))
  const follows = (row: Position, index: number) => wholes.has(row.id) || (index > first && isSum(row))
  return new Set([...changed, ...positions.filter(follows).map(({ key }) => key)])
}

/**
 * Adds the `posId` that the server omits in incoming delivery notes. There the number of a part begins with that of its
 * bill of materials.
 */
export function withWholes<P extends AnyRecord>(positions: readonly P[]): P[] {
  let whole: P | undefined
  return positions.map((position) => {
    if ('posId' in position) return position
    if (whole && String(position.number).startsWith(`${whole.number}.`)) return { ...position, posId: whole.id }
    whole = isBom(position) && position.number ? position : undefined
    return position
  })
}

/** The net total for documents whose total the server does not calculate. */
export const calculatePositionTotals = (positions: readonly AnyRecord[]) =>
  positions.reduce(
    // In cents, because sums of fractions are not exact.
    (cents, position) =>
      position.posId || isSum(position) ? cents : cents + Math.round((position.totalPriceNet ?? 0) * 100),
    0,
  ) / 100
