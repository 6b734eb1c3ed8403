// Articles, offers and appointments.
import { type Kit, seedKit } from './kit.ts'
import { subjectsOf } from './subjects.ts'
import * as words from './words.ts'

const { many } = seedKit

export function seedSales(kit: Kit) {
  const { day, later, get, customers } = kit
  const { company } = subjectsOf(kit)
  later('appointment', (r) =>
    many(300, (code) => {
      const { type: sdObjType, company: sdObjMemberCode } = company(r, 'KUNDE')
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
  later('article', (r) =>
    many(200, (code) => ({
      code,
      nummer: `A${1000 + code}`,
      name: `${r.pick(words.articles)} ${r.pick(['S', 'M', 'L', 'XL'])}${code}`,
      euroNettopreis: r.euro(5, 900),
      stillgelegt: false,
    })),
  )
  later('offer', (r) =>
    many(300, (code) => {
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
