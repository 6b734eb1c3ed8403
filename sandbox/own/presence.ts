// The presence of users, which is derived from their time stamps.
import { own } from '../context.ts'
import type { Row, Store } from '../store.ts'

const arts: Record<string, string> = {
  CHECK_IN: 'MANUELL',
  PAUSE_BEGINN: 'PAUSENBEGINN',
  PAUSE_ENDE: 'PAUSENENDE',
  CHECK_OUT: 'TAG_BEENDET',
}
/** The allowed stamps after each kind of stamp. */
const next: Record<string, string[]> = {
  MANUELL: ['PAUSENBEGINN', 'TAG_BEENDET'],
  PAUSENBEGINN: ['PAUSENENDE'],
  PAUSENENDE: ['PAUSENBEGINN', 'TAG_BEENDET'],
  TAG_BEENDET: ['MANUELL'],
}

const timeOf = ({ zeitstempel }: Row) => Date.parse(String(zeitstempel))
/** The minutes between the times as they are shown, without seconds. */
export const minutesOf = (from: unknown, to: unknown) => minuteOf(to) - minuteOf(from)
const minuteOf = (moment: unknown) => Math.floor(Date.parse(String(moment)) / 60_000)
/** The start of the day in local time. */
const dayOf = (moment: number) => new Date(moment).setHours(0, 0, 0, 0)

/** The stamps of a user in chronological order. */
export const stampsOf = (store: Store, benutzerCode: unknown) =>
  store.pointing('userPresenceTimeInfoItem', 'benutzerCode', benutzerCode).toSorted((a, b) => timeOf(a) - timeOf(b))

/** The total minutes of breaks. */
export const breakMinutes = (stamps: readonly Row[]) =>
  stamps.reduce((sum, stamp, index) => {
    const before = stamps[index - 1]
    return stamp.art === 'PAUSENENDE' && before ? sum + minutesOf(before.zeitstempel, stamp.zeitstempel) : sum
  }, 0)

function presenceOf(store: Store, benutzerCode: unknown): Row {
  const stamps = stampsOf(store, benutzerCode)
  const last = stamps.at(-1)
  const record = { __typename: 'UserPresence', benutzerCode, anwesend: false, pause: false }
  // A day that has ended earlier does not count for today.
  if (!last || (last.art === 'TAG_BEENDET' && dayOf(timeOf(last)) < dayOf(Date.now())))
    return { ...record, workTimeInfo: { breakTime: 0 } }
  const latest = (art: string) => stamps.findLast((stamp) => stamp.art === art)
  const begin = latest('MANUELL')!
  // A night shift that ends on this day belongs to the day before, with its breaks.
  const first = stamps.findIndex((stamp) => stamp.art === 'MANUELL' && timeOf(stamp) >= dayOf(timeOf(begin)))
  const ofDay = stamps.slice(first)
  return {
    ...record,
    anwesend: last.art !== 'TAG_BEENDET',
    anwesendSeit: begin.zeitstempel,
    pause: last.art === 'PAUSENBEGINN',
    pauseSeit: last.art === 'PAUSENBEGINN' ? last.zeitstempel : null,
    letztePauseEnde: ofDay.findLast(({ art }) => art === 'PAUSENENDE')?.zeitstempel ?? null,
    feierabendSeit: last.art === 'TAG_BEENDET' ? last.zeitstempel : null,
    workTimeInfo: { breakTime: breakMinutes(ofDay) },
  }
}

/**
 * Whether a stamp is allowed after the previous ones of its day. If there are no later stamps, it can also continue an
 * open earlier day. A new day can begin while an earlier one is open, unless later stamps continue that one.
 */
function isPossible(stamps: readonly Row[], art: string, at: number) {
  const later = stamps.find((stamp) => timeOf(stamp) > at)
  if (later && dayOf(timeOf(later)) === dayOf(at)) return false
  const before = stamps.findLast((stamp) => timeOf(stamp) <= at)
  const isSameDay = !!before && dayOf(timeOf(before)) === dayOf(at)
  if (art === 'MANUELL' && !isSameDay) return !later || later.art === 'MANUELL'
  const isOpen = before && (!later || isSameDay)
  return next[isOpen ? String(before.art) : 'TAG_BEENDET']!.includes(art)
}

export default {
  getUserPresence: own(({ benutzerCodes }, { store }) =>
    benutzerCodes.flatMap((code: unknown) => (store.get('user', code) ? [presenceOf(store, code)] : [])),
  ),
  setUserPresenceTimestamp: own(({ timestampType, timestampDate, userCode }, { store, user }) => {
    const benutzerCode = userCode ?? user.code
    const art = arts[timestampType]!
    const zeitstempel = timestampDate ?? new Date().toISOString()
    const ok = isPossible(stampsOf(store, benutzerCode), art, Date.parse(zeitstempel))
    if (ok) {
      const checkInOut = art === 'MANUELL' || art === 'TAG_BEENDET'
      store.put(
        'userPresenceTimeInfoItem',
        { benutzerCode, art, zeitstempel, checkInOut, notiz: '' },
        { by: user.code },
      )
    }
    return {
      ok,
      message: ok ? null : 'Das passt nicht zum letzten Stempel.',
      userPresence: presenceOf(store, benutzerCode),
    }
  }),
}
