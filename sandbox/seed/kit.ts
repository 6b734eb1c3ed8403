// The functions with which all seed files create records.
import { crc32 } from 'node:zlib'
import type { Files } from '../files.ts'
import { definitionOf, keyOf } from '../model.ts'
import type { Row, Store } from '../store.ts'
import { type Random, randomFrom } from './random.ts'

export type SeedOptions = { customers?: number; articles?: number; random?: number; today?: string }

export type Kit = {
  /** For records that are created immediately. The results depend on the order of the seed files. */
  r: Random
  tenant: number
  customers: number
  articles: number
  /** Scales a number of records to the size of the company. */
  many: (inAnOrdinaryCompany: number) => number
  /** A time some days from today. */
  day: (offset: number, hour?: number) => string
  /** The same offset, or that of the Friday before if it is on a weekend. */
  workday: (offset: number) => number
  /**
   * Times during the working hours of the last days, oldest first. Most are recent, the last ones today and yesterday.
   * With `isPlan`, some can be later today.
   */
  workingHours: (r: Random, count: number, days?: number, isPlan?: boolean) => string[]
  /** Stores rows with the server's field names. An unknown name throws at the start. */
  put: (entity: string, rows: Row[]) => Row[]
  /** Stores rows at the first access to the entity. They have their own random numbers. */
  later: (entity: string, make: (r: Random) => Row[]) => void
  /** Look-up records with only a name. */
  names: (entity: string, ...names: string[]) => Row[]
  get: Store['get']
  all: Store['all']
  pointing: Store['pointing']
  file: Files['sample']
  /** The PDF of a record, which is only created when it is opened. */
  paper: (record: string, name: string, make: () => Uint8Array) => ReturnType<Files['later']>
}

export function kitFor(
  store: Store,
  tenant: number,
  files: Files,
  { customers = 300, articles = 400, random = 1, today }: SeedOptions,
): Kit {
  // The local date. The UTC date would be wrong for an hour or two after midnight in Berlin.
  const start = new Date(today ?? new Date().toLocaleDateString('en-CA')).getTime()
  const day: Kit['day'] = (offset, hour = 8) => new Date(start + offset * 864e5 + hour * 36e5).toISOString()
  const workday: Kit['workday'] = (offset) => {
    const weekday = new Date(start + offset * 864e5).getUTCDay()
    return offset - ({ 0: 2, 6: 1 }[weekday] ?? 0)
  }
  const checked = (entity: string, rows: Row[]) => {
    checkNames(entity, rows.slice(0, 1000))
    return rows.map((row) => ({ insertTime: day(-400), updateTime: row.insertTime ?? day(-10), ...row }))
  }
  const put: Kit['put'] = (entity, rows) => store.fill(entity, checked(entity, rows))
  const seedNumber = random * 1000 + tenant
  return {
    r: randomFrom(seedNumber),
    tenant,
    customers,
    articles,
    many: (count) => Math.round(count * Math.min(20, Math.max(0.2, customers / 300))),
    day,
    workday,
    workingHours(r, count, days = 420, isPlan = false) {
      const past = Array.from({ length: count }, () => {
        return workday(-2 - Math.floor(days * r.next() ** 1.7))
      }).sort((a, b) => a - b)
      const lately = [-1, -1, -1, 0, 0, 0]
      past.splice(-lately.length, lately.length, ...lately)
      const times = past.map((offset, index) =>
        day(offset, (count - index < 7 ? 5 + (index % 3) / 2 : r.int(6, 15)) + r.int(0, 5) / 12),
      )
      if (isPlan) return times
      // Before the end of the working hours, some of today's times are in the future, so they are moved back.
      const anHourAgo = Date.now() - 36e5
      return times.map((time, index) =>
        Date.parse(time) > anHourAgo ? new Date(anHourAgo - (count - index) * 6e4).toISOString() : time,
      )
    },
    put,
    later: (entity, make) =>
      store.fillLater(entity, () => checked(entity, make(randomFrom(seedNumber + crc32(entity))))),
    names: (entity, ...names) =>
      put(
        entity,
        names.map((name, index) => ({ code: index + 1, name })),
      ),
    get: store.get,
    all: store.all,
    pointing: (...args) => store.pointing(...args),
    file: files.sample,
    paper: (record, name, make) => files.later(`paper-${tenant}-${record}`, `${name}.pdf`, make),
  }
}

/** Adds days to a time. They can be negative. */
export const plusDays = (moment: unknown, days: number) =>
  new Date(Date.parse(String(moment)) + days * 864e5).toISOString()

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

function checkNames(entity: string, rows: Row[]) {
  const fields = Object.values(definitionOf(entity).fieldDefinitions).map(({ alias }) => alias)
  const known = new Set([...fields, keyOf(entity), 'insertTime', 'updateTime'])
  const unknown = new Set(rows.flatMap((row) => Object.keys(row).filter((name) => !known.has(name))))
  if (unknown.size) throw new Error(`Seed of ${entity}: the model has no field ${[...unknown].join(', ')}.`)
}
