// What every seed file writes records with.
import { definitionOf, keyOf } from '../model.ts'
import type { Row, Store } from '../store.ts'
import { type Random, randomFrom } from './random.ts'

export type SeedOptions = { customers?: number; random?: number; today?: string }

export type Kit = {
  r: Random
  tenant: number
  customers: number
  /** A moment some days from today. */
  day: (offset: number, hour?: number) => string
  /** Stores rows under the server's field names; a name that the model does not know stops the start. */
  put: (entity: string, rows: Row[]) => Row[]
  /** Look-up records that have nothing but a name. */
  names: (entity: string, ...names: string[]) => Row[]
  get: Store['get']
}

export function kitFor(store: Store, tenant: number, { customers = 300, random = 1, today }: SeedOptions): Kit {
  const start = new Date(today ?? new Date().toISOString().slice(0, 10)).getTime()
  const day: Kit['day'] = (offset, hour = 8) => new Date(start + offset * 864e5 + hour * 36e5).toISOString()
  const put: Kit['put'] = (entity, rows) => {
    checkNames(entity, rows[0])
    return rows.map((row) =>
      store.put(entity, { insertTime: day(-400), updateTime: day(-10), ...row }, { silent: true }),
    )
  }
  return {
    r: randomFrom(random * 1000 + tenant),
    tenant,
    customers,
    day,
    put,
    names: (entity, ...names) =>
      put(
        entity,
        names.map((name, index) => ({ code: index + 1, name })),
      ),
    get: store.get,
  }
}

export const seedKit = {
  words: (text: string) => text.trim().split(/\s*,\s+/),
  many: (count: number, make: (number: number) => Row) => Array.from({ length: count }, (_, index) => make(index + 1)),
  ascii: (text: string) =>
    text
      .toLowerCase()
      .replace(/ä/g, 'ae')
      .replace(/ö/g, 'oe')
      .replace(/ü/g, 'ue')
      .replace(/ß/g, 'ss')
      .replace(/ı/g, 'i')
      .normalize('NFD')
      .replace(/\p{M}/gu, '')
      .replace(/[^a-z0-9]+/g, '-')
      .replace(/^-|-$/g, ''),
}

function checkNames(entity: string, row: Row = {}) {
  const known = new Set(Object.values(definitionOf(entity).fieldDefinitions).map(({ alias }) => alias))
  const unknown = Object.keys(row).filter((name) => !known.has(name) && name !== keyOf(entity))
  if (unknown.length) throw new Error(`Seed of ${entity}: the model has no field ${unknown.join(', ')}.`)
}
