// Articles and services in groups, with prices.
import { asPrice } from '../articles.ts'
import type { Row } from '../store.ts'
import { articleGroups, leavesOf } from './baseData.ts'
import { type Kit, seedKit } from './kit.ts'
import * as words from './words.ts'

const { many, words: list } = seedKit

const services = new Set(['Montage', 'Wartung', 'Schulung'])
const materials = list('verzinkt, Edelstahl V2A, pulverbeschichtet RAL 5010, Aluminium eloxiert, Ausführung ATEX')
const kinds = ['STAFFELPREISE', 'KALKULATORISCHER_ARTIKEL', 'ANZAHLUNGSARTIKEL', 'STILLGELEGT_VELM_9']
/** Bills of materials. Some have a fixed display style in documents; for the others the client asks. */
const boms: Record<number, [name: string, slMode?: string]> = {
  46: ['Förderstation komplett'],
  70: ['Bedienplatz komplett'],
  161: ['Schaltschrank Standard', 'STUECKLISTE_MIT_SUB_POSITIONEN_IM_LANGTEXT'],
  276: ['Antriebspaket', 'NUR_KOMPONENTEN_EINFUEGEN_MIT_STUECKLISTE_ALS_TITEL'],
  391: ['Sicherheitspaket', 'STUECKLISTE_WIRD_ZU_ARTIKEL_MIT_SUB_POSITIONEN_IM_LANGTEXT'],
}
/** The price of each price group relative to the list price. The third one includes tax. */
const shares = [1, 0.85, 1.19, 1.04]
/** The bulk prices of the first price group, relative to the list price. */
const tiers = [
  { grenzwert1: 1, share: 1 },
  { grenzwert1: 10, share: 0.95 },
  { grenzwert1: 100, share: 0.9 },
]

export function seedArticles({ articles, later, all, day }: Kit) {
  later('article', (r) => {
    const groups = leavesOf(articleGroups)
    const suppliers = all('supplier').length
    return many(articles, (code) => {
      const [bom, slMode] = boms[code] ?? []
      const thing = r.pick(words.articles)
      const isService = !bom && services.has(thing)
      const size = r.pick(['S', 'M', 'L', 'XL'])
      // One price has fractions of a cent, and one is 0.
      const price = code === 7 ? 0.0375 : r.euro(5, 900) * (code === 12 ? 0 : 1)
      const cost = Math.round(price * r.int(45, 80)) / 100
      const artikelArt = bom
        ? 'STUECKLISTE'
        : isService
          ? 'TAETIGKEIT_FUER_ZEITERFASSUNG'
          : code % 23
            ? 'NORMAL'
            : kinds[Math.floor(code / 23) % kinds.length]!
      const row: Row = {
        code,
        nummer: `A${1000 + code}`,
        name: bom ?? (code === 7 ? 'Aderendhülse 0,75 mm²' : `${thing} ${size}${code}`),
        langtext: bom
          ? `${bom}, anschlussfertig montiert und geprüft.`
          : code === 7
            ? 'Aderendhülse 0,75 mm², isoliert, weiß, nach DIN 46228-4.'
            : isService
              ? `${thing} durch unsere Techniker, Fahrzeit wird gesondert berechnet.`
              : `${thing} Baugröße ${size}, ${r.pick(materials)}, mit Befestigungssatz und Betriebsanleitung.`,
        artikelArt,
        creationDate: day(-r.int(1, 2000)),
        grCode: isService ? groups.at(-1) : r.pick(groups.slice(0, -1)),
        einheitCode: bom ? 1 : isService ? 6 : code === 7 ? 5 : r.pick([1, 1, 1, 2]),
        mwstCode: code % 31 ? 1 : 2,
        euroNettopreis: price,
        euroNettopreis2: asPrice(price * shares[1]!),
        euroNettopreis3: asPrice(price * shares[2]!),
        artikelPreise: [
          {
            __typename: 'ArtikelPreise',
            einzelpreise: shares.map((share, index) => ({
              __typename: 'Einzelpreis',
              code: code * 10 + index,
              artikelCode: code,
              preisgruppe: index + 1,
              preis: asPrice(price * share),
              festpreis: false,
            })),
          },
        ],
        ...(artikelArt === 'STAFFELPREISE' && {
          staffelpreis: true,
          staffelpreise: tiers.map(({ grenzwert1, share }, index) => ({
            __typename: 'Staffelpreis',
            code: code * 10 + index,
            artikelCode: code,
            preisgruppeCode: 1,
            preis: asPrice(price * share),
            definition: { __typename: 'PreisstaffelItem', code: index + 1, name: `ab ${grenzwert1}`, grenzwert1 },
          })),
        }),
        slModes: ['ANGEBOT', 'AUFTRAG', 'RECHNUNG'].flatMap((bzObjType, index) =>
          slMode ? [{ __typename: 'SlModeSetting', code: code * 10 + index, itemCode: code, bzObjType, slMode }] : [],
        ),
        einstandspreis: cost,
        mittlererEk: cost,
        rabattfaehig: !isService,
        dienstleistung: isService,
        taetigkeit: isService,
        standardLieferantCode: isService ? 0 : r.int(1, suppliers),
        herstellernummer: isService ? '' : `${r.pick(['SKF', 'WAM', 'HTX'])}-${r.int(10000, 99999)}`,
        gewicht: isService ? 0 : r.int(1, 400) / 10,
        lagerwertFifo: cost * r.int(0, 40),
        mindestbestand: isService ? 0 : r.int(0, 10),
        stillgelegt: (r.chance(0.03) && !bom) || artikelArt === 'STILLGELEGT_VELM_9',
      }
      return row
    })
  })
}
