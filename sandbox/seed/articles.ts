// What the company makes, buys and does, in groups, with prices.
import type { Row } from '../store.ts'
import { articleGroups, leavesOf } from './baseData.ts'
import { type Kit, seedKit } from './kit.ts'
import * as words from './words.ts'

const { many, words: list } = seedKit

const services = new Set(['Montage', 'Wartung', 'Schulung'])
const materials = list('verzinkt, Edelstahl V2A, pulverbeschichtet RAL 5010, Aluminium eloxiert, Ausführung ATEX')
const kinds = ['STAFFELPREISE', 'KALKULATORISCHER_ARTIKEL', 'STUECKLISTE', 'ANZAHLUNGSARTIKEL', 'STILLGELEGT_VELM_9']

export function seedArticles({ articles, later, all, day }: Kit) {
  later('article', (r) => {
    const groups = leavesOf(articleGroups)
    const suppliers = all('supplier').length
    return many(articles, (code) => {
      const thing = r.pick(words.articles)
      const isService = services.has(thing)
      const size = r.pick(['S', 'M', 'L', 'XL'])
      // Cable costs parts of a cent.
      const price = code === 7 ? 0.0375 : r.euro(5, 900)
      const cost = Math.round(price * r.int(45, 80)) / 100
      const artikelArt = isService
        ? 'TAETIGKEIT_FUER_ZEITERFASSUNG'
        : code % 23
          ? 'NORMAL'
          : kinds[Math.floor(code / 23) % kinds.length]!
      const row: Row = {
        code,
        nummer: `A${1000 + code}`,
        name: code === 7 ? 'Aderendhülse 0,75 mm²' : `${thing} ${size}${code}`,
        langtext: isService
          ? `${thing} durch unsere Techniker, Fahrzeit wird gesondert berechnet.`
          : `${thing} Baugröße ${size}, ${r.pick(materials)}, mit Befestigungssatz und Betriebsanleitung.`,
        artikelArt,
        creationDate: day(-r.int(1, 2000)),
        grCode: isService ? groups.at(-1) : r.pick(groups),
        einheitCode: isService ? 6 : code === 7 ? 5 : r.pick([1, 1, 1, 2]),
        mwstCode: code % 31 ? 1 : 2,
        euroNettopreis: price,
        einstandspreis: cost,
        mittlererEk: cost,
        rabattfaehig: !isService,
        dienstleistung: isService,
        standardLieferantCode: isService ? 0 : r.int(1, suppliers),
        herstellernummer: isService ? '' : `${r.pick(['SKF', 'WAM', 'HTX'])}-${r.int(10000, 99999)}`,
        gewicht: isService ? 0 : r.int(1, 400) / 10,
        lagerwertFifo: cost * r.int(0, 40),
        mindestbestand: isService ? 0 : r.int(0, 10),
        stillgelegt: r.chance(0.03) || artikelArt === 'STILLGELEGT_VELM_9',
      }
      return row
    })
  })
}
