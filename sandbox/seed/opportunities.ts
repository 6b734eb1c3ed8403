// Sales opportunities in all states.
import type { Row } from '../store.ts'
import { salesGroups } from './choices.ts'
import { type Kit, plusDays } from './kit.ts'
import { about, subjectsOf } from './subjects.ts'
import * as texts from './texts.ts'

const lost = { LOST: 0, HIDE: 0, CONVERTED_TO_OFFER: 0 } as Record<string, number>

export function seedOpportunities(kit: Kit) {
  const { many: howMany, later, workingHours, get, all } = kit
  const { any } = subjectsOf(kit)

  later('salesOpportunities', (r) => {
    const ratings = all('salesOpportunityRatingStatus')
    return workingHours(r, howMany(160)).map((date, index, { length }): Row => {
      const code = index + 1
      const isOpen = r.chance(index > length - 60 ? 0.8 : 0.25)
      const status = isOpen
        ? 'ACTIVE'
        : r.pick([
            'LOST',
            'LOST',
            'CONVERTED_TO_ORDER',
            'CONVERTED_TO_ORDER',
            'CONVERTED_TO_INVOICE',
            'CONVERTED_TO_DELIVERY_NOTE',
            'CONVERTED_TO_OFFER',
            'HIDE',
          ])
      const rating = isOpen ? r.pick(ratings) : undefined
      const percent = rating ? Number(rating.ratingValue) : (lost[status] ?? 100)
      const value = r.int(4, 400) * 500
      const benutzer = r.int(1, 11)
      return {
        code,
        name: texts.vary(
          r,
          r.pick([
            '{maschine} für {ort}',
            'Erweiterung {ort}',
            'Rahmenvertrag {teil}',
            'Modernisierung {maschine}',
            'Wartungspaket {ort}',
          ]),
        ),
        beschreibung: '',
        notiz: texts.vary(r, 'Entscheider: {leute}. Budget {betrag}, Bestellung frühestens {woche}.'),
        mitbewerber: r.pick(['', '', 'Zwei Anbieter aus der Region', 'Bisheriger Lieferant']),
        datumErstellt: date,
        insertTime: date,
        datumEntscheidung: plusDays(date, r.int(30, 200)),
        datumNaechsteBewertung: plusDays(date, r.int(14, 90)),
        naechsterKontakt: plusDays(date, r.int(3, 20)),
        ...about('salesOpportunities', any(r, { suppliers: 0 })),
        bCode: benutzer,
        bCode2: r.chance(0.3) ? 1 : r.int(1, 11),
        erstellerBenutzerCode: benutzer,
        grCode: r.pick(salesGroups).code,
        art: r.int(0, 1),
        status,
        tendenz: r.pick(['DEFAULT', 'DEFAULT', 'UP', 'DOWN']),
        wahrscheinlichkeitProzent: code === 9 ? null : percent,
        ratingStatusId: rating?.id ?? null,
        wert: value,
        wertAuftrag: (value * percent) / 100,
        erwarteteKosten: Math.round(value * 0.6),
        // One is in a currency without an exchange rate.
        waehrungCode: code === 12 ? 4 : r.chance(0.05) ? 2 : 1,
        kostenStCode: r.int(1, 4),
        eingefroren: 0,
        attachements: [],
        ratings: [
          {
            __typename: 'SalesOpportunityRating',
            code,
            salesOpportunityCode: code,
            ratingDate: date,
            userCode: benutzer,
            user: get('user', benutzer),
            ratingPercent: percent,
            value,
            status,
            comment: '',
          },
        ],
      }
    })
  })
}
