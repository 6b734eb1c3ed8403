// Absences: public holidays, vacation, special leave and sickness.
import type { Row } from '../store.ts'
import { withYearBefore } from './earlierYears.ts'
import { type Kit, seedKit } from './kit.ts'

const { many, words } = seedKit

/** Easter Sunday of a year (Gauss's algorithm). Several German holidays depend on it. */
function easter(year: number) {
  const a = year % 19
  const b = (19 * a + 24) % 30
  const c = (2 * (year % 4) + 4 * (year % 7) + 6 * b + 5) % 7
  const days = 22 + b + c - (b === 29 && c === 6 ? 7 : b === 28 && c === 6 && a > 10 ? 7 : 0)
  return Date.UTC(year, 2, days, 12)
}
const holidaysOf = (year: number): [string, number][] => {
  const fixed = (month: number, day: number) => Date.UTC(year, month - 1, day, 12)
  const moved = (days: number) => easter(year) + days * 864e5
  return [
    ['Neujahr', fixed(1, 1)],
    ['Karfreitag', moved(-2)],
    ['Ostermontag', moved(1)],
    ['Tag der Arbeit', fixed(5, 1)],
    ['Christi Himmelfahrt', moved(39)],
    ['Pfingstmontag', moved(50)],
    ['Tag der Deutschen Einheit', fixed(10, 3)],
    ['Reformationstag', fixed(10, 31)],
    ['1. Weihnachtstag', fixed(12, 25)],
    ['2. Weihnachtstag', fixed(12, 26)],
  ]
}

/** Special leave, parental leave and educational leave. The codes are the same in every installation. */
const vacationKinds = [33184105, 50448622, 152409305]

export function seedAbsences({ day, workday, put, later }: Kit) {
  const thisYear = Number(day(0).slice(0, 4))
  const holidays = put(
    'holiday',
    [-1, 0, 1].flatMap((distance, place) =>
      holidaysOf(thisYear + distance).map(([name, moment], index) => ({
        code: place * 100 + index + 1,
        name,
        datum: new Date(moment).toISOString(),
      })),
    ),
  )
  put(
    'vacationKind',
    words('Sonderurlaub, Elternzeit, Bildungsurlaub').map((name, index) => ({
      code: vacationKinds[index],
      name,
      color: ['#499ce0', '#bb36ae', '#5aa9a2'][index],
      anspruchsmindernd: false,
      kurzarbeit: false,
      zeitausgleich: false,
    })),
  )
  // There is no entitlement for next year yet.
  put(
    'vacationEntitlement',
    many(22, (code) => ({
      code,
      benutzerCode: Math.ceil(code / 2),
      jahr: thisYear - (code % 2),
      anspruch: 30,
      vorjahr: 3,
      bisJetzt: 0,
    })),
  )
  const free = new Set(holidays.map(({ datum }) => String(datum).slice(0, 10)))
  const isWorked = (distance: number) => workday(distance) === distance && !free.has(day(distance).slice(0, 10))
  const absence = (code: number, benutzerCode: number, distance: number): Row => ({
    code,
    benutzerCode,
    benutzerCodeGenehmigung: 1,
    datum: day(distance, 0),
    datumAntrag: day(distance - 40),
    datumGenehmigung: distance < 20 ? day(distance - 35) : null,
    menge: 1,
    notiz: '',
  })
  later('vacation', (r) => {
    let code = 0
    const days = many(11, (benutzerCode) => ({ benutzerCode })).flatMap(({ benutzerCode }) =>
      [-300, -190, -80, -15, 30, 120].flatMap((around) => {
        const start = workday(around + r.int(-20, 20))
        const kind = r.chance(0.1) ? r.pick(vacationKinds) : 0
        return Array.from({ length: r.int(1, 10) }, (_, index) => start + index)
          .filter(isWorked)
          .map((distance) => {
            const isHalf = r.chance(0.05)
            return {
              ...absence(++code, benutzerCode as number, distance),
              urlaubsArtCode: kind,
              menge: isHalf ? 0.5 : 1,
              vacationDayPosition: isHalf ? 'HALBTAGS_NACHMITTAG' : 'GANZTAGS',
            }
          })
      }),
    )
    return withYearBefore(days)
  })
  later('sickness', (r) => {
    const days = many(70, (code) => {
      const { benutzerCodeGenehmigung, ...row } = absence(code, r.int(1, 11), workday(-r.int(1, 400)))
      return { ...row, bCodeGenehmigung: benutzerCodeGenehmigung, krankheitsArtCode: r.int(110, 111) }
    })
    return withYearBefore(days)
  })
}
