// The time card of a user for one month, calculated from stamps, holidays, vacation and sickness.
import { groupedBy } from '../../src/lib/groupedBy.ts'
import { clamp } from '../../src/lib/numbers.ts'
import { own } from '../context.ts'
import type { Row, Store } from '../store.ts'
import { breakMinutes, minutesOf, stampsOf } from './presence.ts'

/** The server's value for a missing time. */
const NEVER = '0001-01-01T00:00:00'
const WORKDAY = 480

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0)

/** The local date: 2026-03-29. */
const dayOf = (moment: Date) =>
  [moment.getFullYear(), moment.getMonth() + 1, moment.getDate()].map((part) => String(part).padStart(2, '0')).join('-')
const monthOf = (year: number, month: number) => {
  const last = new Date(year, month + 1, 0).getDate()
  return Array.from({ length: last }, (_, index) => dayOf(new Date(year, month, index + 1)))
}

/**
 * The periods from each arrival to the next departure. Without a departure, a period lasts until now, and on earlier
 * days until its last stamp.
 */
function presences(stamps: readonly Row[], isToday: boolean) {
  const blocks: Row[][] = []
  for (const stamp of stamps) {
    if (stamp.art === 'MANUELL' || !blocks.length) blocks.push([])
    blocks.at(-1)!.push(stamp)
  }
  return blocks.map((items) => {
    const last = items.at(-1)!
    const end = items.find(({ art }) => art === 'TAG_BEENDET')?.zeitstempel
    const until = end ?? (isToday ? new Date().toISOString() : last.zeitstempel)
    const istBruttoMinuten = Math.max(0, minutesOf(items[0]!.zeitstempel, until))
    // Without an end, a break lasts as long as the period.
    const openBreak = last.art === 'PAUSENBEGINN' ? Math.max(0, minutesOf(last.zeitstempel, until)) : 0
    const pauseAnzahlMinuten = breakMinutes(items) + openBreak
    const [start, ende] = [items[0]!.zeitstempel, end ?? NEVER]
    const istNettoMinuten = istBruttoMinuten - pauseAnzahlMinuten
    return {
      start,
      startKorrigiert: start,
      ende,
      endeKorrigiert: ende,
      istBruttoMinuten,
      istNettoMinuten,
      pauseAnzahlMinuten,
      items,
    }
  })
}

/** A presence counts on the day on which it began, even if it ended after midnight. */
function stampsByDay(stamps: readonly Row[]) {
  let began: string | undefined
  return groupedBy(stamps, ({ art, zeitstempel }) => {
    const day = art === 'MANUELL' || !began ? dayOf(new Date(String(zeitstempel))) : began
    began = art === 'TAG_BEENDET' ? undefined : day
    return day
  })
}

/** 30 minutes after 6 hours of work, 45 after 9. Nobody is paid less because they left later. */
const breakByRule = (gross: number) => clamp(gross - 6 * 60, 0, 30) + clamp(gross - 9.5 * 60, 0, 15)

/** Calculates one day. There are no target hours before the `first` stamp. */
function workDay(day: string, first: string, stamps: readonly Row[], benutzerCode: number, store: Store) {
  const today = dayOf(new Date())
  const on = (entity: string) =>
    store.pointing(entity, 'benutzerCode', benutzerCode).filter(({ datum }) => String(datum).startsWith(day))
  const [urlaubItems, krankheitItems, bookings] = [on('vacation'), on('sickness'), on('timeTracking')]
  const anzahlFeiertag = store.all('holiday').some(({ datum }) => String(datum).startsWith(day)) ? 1 : 0
  const isFree = anzahlFeiertag > 0 || [0, 6].includes(new Date(`${day}T12:00`).getDay())
  const [anzahlUrlaub, anzahlKrankheit] = [urlaubItems, krankheitItems].map((rows) =>
    sum(rows.map(({ menge }) => Number(menge ?? 1))),
  ) as [number, number]
  const wholeTarget = isFree || day < first ? 0 : Math.max(0, WORKDAY * (1 - anzahlUrlaub - anzahlKrankheit))
  const anwesenheiten = presences(stamps, day === today)
  const istBruttoMinuten = sum(anwesenheiten.map((presence) => presence.istBruttoMinuten))
  const pauseAnzahlGestempeltMinuten = sum(anwesenheiten.map((presence) => presence.pauseAnzahlMinuten))
  const pauseAnzahlLautRegelMinuten = breakByRule(istBruttoMinuten)
  const pauseAnzahlMinuten = Math.max(pauseAnzahlGestempeltMinuten, pauseAnzahlLautRegelMinuten)
  const istNettoMinuten = istBruttoMinuten - pauseAnzahlMinuten
  // Future days have no target hours yet.
  const sollMinuten = day > today ? 0 : wholeTarget
  return {
    datum: `${day}T00:00:00.000Z`,
    anzahlFeiertag,
    anzahlUrlaub,
    anzahlKrankheit,
    urlaubItems,
    krankheitItems,
    anwesenheiten,
    tagStart: anwesenheiten[0]?.start ?? NEVER,
    tagEnde: anwesenheiten.at(-1)?.ende ?? NEVER,
    istBruttoMinuten,
    istNettoMinuten,
    pauseAnzahlGestempeltMinuten,
    pauseAnzahlLautRegelMinuten,
    pauseAnzahlMinuten,
    wholeTarget,
    sollMinuten,
    differenzMinuten: istNettoMinuten - sollMinuten,
    projektzeitSumme: sum(bookings.map(({ anzahl }) => Number(anzahl ?? 0))),
  }
}

export default {
  getZeitkarte: own(({ benutzerCode, datum }, { store }) => {
    const wanted = new Date(datum)
    const stamps = stampsByDay(stampsOf(store, benutzerCode))
    const first = [...stamps.keys()][0] ?? dayOf(new Date())
    const daysOf = (month: Date) =>
      monthOf(month.getFullYear(), month.getMonth()).map((day) =>
        workDay(day, first, stamps.get(day) ?? [], benutzerCode, store),
      )

    let before = 0
    const month = new Date(`${first.slice(0, 7)}-01T12:00`)
    while (month.getFullYear() * 12 + month.getMonth() < wanted.getFullYear() * 12 + wanted.getMonth()) {
      before += sum(daysOf(month).map(({ differenzMinuten }) => differenzMinuten))
      month.setMonth(month.getMonth() + 1)
    }
    const days = daysOf(wanted)
    let zeitkontoMinuten = before
    const tage = days.map(({ wholeTarget: _, ...day }) => {
      zeitkontoMinuten += day.differenzMinuten
      return { ...day, zeitkontoMinuten }
    })
    const now = new Date()
    return {
      datum,
      benutzer: store.get('user', benutzerCode),
      tage,
      maxTargetTimeMinutes: sum(days.map(({ wholeTarget }) => wholeTarget)),
      sollGesamtMinuten: sum(days.map(({ sollMinuten }) => sollMinuten)),
      istNettoGesamtMinuten: sum(days.map(({ istNettoMinuten }) => istNettoMinuten)),
      istBruttoGesamtMinuten: sum(days.map(({ istBruttoMinuten }) => istBruttoMinuten)),
      abzugInkludierteMinuten: 0,
      abzugAusgezahlteUeberstundenMinuten: 0,
      zeitkontoVormonatsEnde: before,
      zeitkontoMonatsEnde: zeitkontoMinuten,
      saldoCurrentMonth: zeitkontoMinuten - before,
      // The month before the previous one is closed.
      letzterZwischensaldoDatum: `${dayOf(new Date(now.getFullYear(), now.getMonth() - 1, 0))}T00:00:00.000Z`,
    }
  }),
}
