// Appointments with attendees and resources, and project times.
import type { Row } from '../store.ts'
import { withYearBefore } from './earlierYears.ts'
import { type Kit, seedKit } from './kit.ts'
import { about, subjectsOf } from './subjects.ts'
import * as texts from './texts.ts'
import * as words from './words.ts'

const { many } = seedKit

const titles = [
  'Angebot besprechen',
  'Vor-Ort-Termin {maschine}',
  'Abnahme {maschine}',
  'Schulung {ort}',
  'Projektbesprechung',
  'Montage {ort}',
  'Wartung {maschine}',
  'Jahresgespräch',
]

export function seedCalendar(kit: Kit) {
  const { many: howMany, later, workingHours, get, day, workday, put } = kit
  const { any } = subjectsOf(kit)

  const things = put(
    'user',
    [
      ['Besprechungsraum', 'Räume'],
      ['Transporter', 'Fahrzeuge'],
      ['Hebebühne', 'Geräte'],
    ].map(([name = '', abteilung], index) => ({
      code: 901 + index,
      vorname: '',
      nachname: name,
      anzeigename: name,
      zeichen: name.slice(0, 3),
      benutzerArt: 'RESSOURCE',
      abteilung,
      ausgeschieden: false,
    })),
  )

  later('appointment', (r) => {
    let last = 0
    const attendee = (appointment: number, more: Row): Row => ({
      __typename: 'TerminTeilnehmer',
      code: appointment * 10 + (++last % 10),
      terminCode: appointment,
      ...more,
    })
    const past = workingHours(r, howMany(500), undefined, true)
    const toCome = many(howMany(220), () => ({ at: day(workday(r.int(3, 60)), r.int(6, 15)) })).map(
      ({ at }) => at as string,
    )
    let code = 0
    return [...past, ...toCome].flatMap((datumVon) => {
      const number = ++code
      const benutzerCode = r.int(1, 11)
      const subject = any(r)
      const colleague = r.chance(0.4) ? 1 + (benutzerCode % 11) : undefined
      const thing = r.chance(0.25) ? r.pick(things) : undefined
      const isWholeDay = r.chance(0.06)
      const length = isWholeDay ? 24 : r.pick([0.5, 1, 1, 1.5, 2, 3])
      const start = isWholeDay ? midnight(datumVon) : datumVon
      const end = new Date(Date.parse(start) + length * 36e5).toISOString()
      const appointment: Row = {
        code: number,
        titel: texts.vary(r, r.pick(titles)),
        notiz: r.chance(0.3) ? texts.vary(r, 'Bitte {teil} und Messgerät mitbringen.') : '',
        datumVon: start,
        datumBis: end,
        fromAbsolute: start,
        toAbsolute: end,
        creationDate: datumVon,
        ganztags: isWholeDay,
        benutzerCode,
        ersteller: benutzerCode,
        parentCode: 0,
        ...about('appointment', subject),
        ort: r.pick(words.cities).ort,
        farbenCode: r.chance(0.6) ? r.int(1, 4) : 0,
        privat: r.chance(0.04),
        erinnern: r.chance(0.3),
        erinnerung: new Date(Date.parse(start) - 9e5).toISOString(),
        anzahlTageProjektplanung: length / 8,
        themenZuordnungen: r.chance(0.3) ? [get('topicSimple', r.int(1, 8))!] : [],
        // One link is a script.
        meetingUrl:
          number === 12
            ? JSON.stringify({ Url: "javascript:document.title='angegriffen'" })
            : r.chance(0.1)
              ? JSON.stringify({ Url: `https://treffen.example/l/meetup-join/${number}19ab4c7d2e8f` })
              : '',
        teilnehmer: [
          attendee(number, { benutzerCode, benutzer: get('user', benutzerCode) }),
          ...(colleague ? [attendee(number, { benutzerCode: colleague, benutzer: get('user', colleague) })] : []),
          ...(thing ? [attendee(number, { benutzerCode: thing.code, benutzer: null, ressource: thing })] : []),
          // An attendee who was deleted.
          ...(number === 13 ? [attendee(number, { benutzerCode: 99 })] : []),
          ...(subject.contact ? [attendee(number, { ansprechpartnerCode: subject.contact })] : []),
        ],
        anhaenge: [],
      }
      // Every attendee, including resources, has a copy in their calendar.
      const others = [colleague, thing?.code].filter(Boolean)
      return [
        appointment,
        ...others.map((benutzerCode) => ({ ...appointment, code: ++code, parentCode: number, benutzerCode })),
      ]
    })
  })

  later('timeTracking', (r) => {
    const past = workingHours(r, howMany(900)).map((date, index): Row => {
      const subject = any(r, { projects: 0.85, suppliers: 0 })
      const isAmount = r.chance(0.4)
      const hours = r.int(1, 5) / 2
      const benutzerCode = r.chance(0.2) ? 1 : r.int(1, 11)
      const end = new Date(Date.parse(date) + hours * 36e5).toISOString()
      return {
        code: index + 1,
        datum: `${date.slice(0, 10)}T00:00:00.000Z`,
        insertTime: date,
        benutzerCode,
        erstellerCode: benutzerCode,
        erfassungArt: isAmount ? 'ANZAHL' : 'VON_BIS',
        datumUhrzeitVon: isAmount ? null : date,
        datumUhrzeitBis: isAmount ? null : end,
        anzahl: hours,
        pause: 0,
        bemerkung: texts.vary(
          r,
          r.pick(['Montage {ort}', 'Programmierung {maschine}', 'Abstimmung mit {leute}', 'Fehlersuche {teil}']),
        ),
        projectCode: subject.project ?? 0,
        planungCode: subject.step ?? 0,
        sDObjMemberCode: subject.company,
        kNCode: subject.company,
        abrechenbar: r.chance(0.7),
        gesperrt: false,
      }
    })
    // The demo user's times today: consecutive hours, and some without a time of day.
    const own = past.filter(({ benutzerCode }) => benutzerCode === 1).slice(-3)
    const today: Row[] = [
      { datumUhrzeitVon: day(0, 6.75), datumUhrzeitBis: day(0, 8), anzahl: 1.25, erfassungArt: 'VON_BIS' },
      { datumUhrzeitVon: day(0, 8), datumUhrzeitBis: day(0, 8.5), anzahl: 0.5, erfassungArt: 'VON_BIS' },
      { datumUhrzeitVon: null, datumUhrzeitBis: null, anzahl: 0.75, erfassungArt: 'ANZAHL' },
    ].map((hours, index) => ({
      ...own[index],
      ...hours,
      code: past.length + index + 1,
      datum: day(0, 0),
      insertTime: day(0, 9),
    }))
    return withYearBefore([...past, ...today])
  })
}

function midnight(moment: string) {
  const date = new Date(moment)
  return new Date(date.getFullYear(), date.getMonth(), date.getDate()).toISOString()
}
