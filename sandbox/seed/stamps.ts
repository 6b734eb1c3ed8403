// The time stamps of the last two months and today.
import type { Row } from '../store.ts'
import type { Kit } from './kit.ts'

export function seedStamps({ later, day, workday, all, pointing }: Kit) {
  later('userPresenceTimeInfoItem', (r) => {
    const days = Array.from({ length: 62 }, (_, index) => index - 62).filter(
      (distance) => workday(distance) === distance,
    )
    const yesterday = days.at(-1)
    const isOn = (distance: number) => (row: Row) => String(row.datum).startsWith(day(distance).slice(0, 10))
    const isAway = (user: number, distance: number) =>
      all('holiday').some(isOn(distance)) ||
      ['vacation', 'sickness'].some((entity) => pointing(entity, 'benutzerCode', user).some(isOn(distance)))
    const stamp = (benutzerCode: number, art: string, zeitstempel: string): Row => ({
      benutzerCode,
      art,
      zeitstempel,
      checkInOut: art === 'MANUELL' || art === 'TAG_BEENDET',
      notiz: '',
    })
    const past = days.flatMap((distance) =>
      Array.from({ length: 11 }, (_, index) => index + 1).flatMap((user) => {
        if (isAway(user, distance)) return []
        // Everyone works a few minutes more or less than planned.
        const at = (hour: number, spread: number) => day(distance, hour + r.int(0, spread) / 60)
        const stamps = [
          stamp(user, 'MANUELL', at(5.5, 50)),
          stamp(user, 'PAUSENBEGINN', at(10.8, 30)),
          stamp(user, 'PAUSENENDE', at(11.4, 30)),
          stamp(user, 'TAG_BEENDET', at(14.2, 70)),
        ]
        // User 3 has forgotten to check out. The demo user came back once in the evening.
        if (user === 3 && distance === yesterday) return stamps.slice(0, 3)
        if (user === 1 && distance === days.at(-4))
          return [...stamps, stamp(user, 'MANUELL', at(17, 5)), stamp(user, 'TAG_BEENDET', at(18, 30))]
        return stamps
      }),
    )
    // Today's stamps come first, so that number 1 belongs to the demo user. None is in the future, also not at night.
    const midnight = new Date(`${day(0).slice(0, 10)}T00:00`).getTime()
    const passed = (Date.now() - midnight) / (Date.parse(day(0, 5)) - midnight)
    const today = (hour: number) => {
      const planned = Date.parse(day(0, hour))
      return new Date(passed > 0 && passed < 1 ? midnight + passed * (planned - midnight) : planned).toISOString()
    }
    return [
      stamp(1, 'MANUELL', today(5)),
      stamp(2, 'MANUELL', today(4.9)),
      stamp(2, 'PAUSENBEGINN', today(5)),
      stamp(4, 'MANUELL', today(3)),
      stamp(4, 'TAG_BEENDET', today(4)),
      ...past,
    ]
  })
}
