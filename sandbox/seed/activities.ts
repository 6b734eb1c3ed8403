// Projects, tasks, notes, appointments, articles and offers around the business partners.
import { type Kit, seedKit } from './kit.ts'
import * as words from './words.ts'

const { many } = seedKit

export function seedActivities(
  { r, day, put, get, customers }: Kit,
  partner: () => { sdObjType: string; code: number },
) {
  const activities = Math.max(50, Math.min(customers, 5000))
  put(
    'project',
    many(activities, (code) => ({
      code,
      nummer: `P${10000 + code}`,
      name: `${r.pick(words.projectKinds)} ${r.pick(words.trades)} ${r.pick(words.cities).ort}`,
      kundenCode: r.int(1, customers),
      grCode: r.int(1, 2),
      projektStatusCode: r.int(1, 3),
      bCode: r.int(1, 11),
      projektLeiterInternCode: r.int(1, 11),
      etat: r.int(5, 500) * 1000,
      vonDatum: day(-r.int(0, 600)),
      bisDatum: day(r.int(1, 400)),
    })),
  )
  put(
    'task',
    many(activities, (code) => {
      const { sdObjType, code: sDObjMemberCode } = partner()
      return {
        code,
        titel: r.pick(words.tasks),
        notiz: '',
        datum: day(-r.int(0, 60)),
        enddatum: day(r.int(-10, 30)),
        benutzerCode: r.int(1, 11),
        bCode: r.int(1, 11),
        sDObjType: sdObjType,
        sDObjMemberCode,
        projektCode: r.chance(0.5) ? r.int(1, activities) : null,
        status: r.pick(['OFFEN', 'IN_ARBEIT', 'ERLEDIGT']),
        erledigt: 0,
        prioritaet: r.int(1, 3),
        gelesen: r.chance(0.7),
        zeitbedarf: r.int(1, 16) / 8,
      }
    }),
  )
  put(
    'note',
    many(activities, (code) => {
      const { sdObjType, code: sDObjMemberCode } = partner()
      return {
        code,
        titel: `Gesprächsnotiz ${code}`,
        notizText: 'Ergebnis der Besprechung festgehalten.',
        datum: day(-r.int(0, 200)),
        benutzerCode: r.int(1, 11),
        sDObjType: sdObjType,
        sDObjMemberCode,
      }
    }),
  )
  put(
    'appointment',
    many(activities, (code) => {
      const { sdObjType, code: sdObjMemberCode } = partner()
      const offset = r.int(-30, 30)
      const hour = r.int(7, 15)
      return {
        code,
        titel: r.pick(['Besprechung', 'Vor-Ort-Termin', 'Abnahme', 'Schulung']),
        datumVon: day(offset, hour),
        datumBis: day(offset, hour + r.int(1, 3)),
        benutzerCode: r.int(1, 11),
        sdObjType,
        sdObjMemberCode,
        parentCode: 0,
        ganztags: false,
        ort: r.pick(words.cities).ort,
      }
    }),
  )
  put(
    'article',
    many(200, (code) => ({
      code,
      nummer: `A${1000 + code}`,
      name: `${r.pick(words.articles)} ${r.pick(['S', 'M', 'L', 'XL'])}${code}`,
      euroNettopreis: r.euro(5, 900),
      stillgelegt: false,
    })),
  )
  put(
    'offer',
    many(activities, (code) => {
      const positionen = many(r.int(1, 6), (index) => {
        const article = get('article', r.int(1, 200))!
        const anzahl = r.int(1, 20)
        const einzelpreis = article.euroNettopreis as number
        return {
          __typename: 'Position',
          code: code * 100 + index,
          index: index - 1,
          nummer: String(index),
          positionsArt: 'STANDARD',
          artikelCode: article.code,
          artikelNummer: article.nummer,
          kurztext: article.name,
          anzahl,
          einzelpreis,
          mwst: 19,
          gesamtpreis: Math.round(anzahl * einzelpreis * 100) / 100,
        }
      })
      const wert = Math.round(positionen.reduce((sum, { gesamtpreis }) => sum + (gesamtpreis as number), 0) * 100) / 100
      return {
        code,
        nummer: `AN-${code}`,
        datum: day(-r.int(0, 500)),
        hauptadresseCompanyType: 'KUNDE',
        hauptadresseCompanyCode: r.int(1, customers),
        benutzerCode: r.int(1, 11),
        waehrungCode: 1,
        abgeschlossen: r.chance(0.5) ? -1 : 0,
        wert,
        positionen,
      }
    }),
  )
}
