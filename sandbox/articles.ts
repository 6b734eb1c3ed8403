// The data that an article adds to a document: texts, prices and the parts of a bill of materials.
import { sumOf } from './positions.ts'
import type { Row, Store } from './store.ts'

type Records = Pick<Store, 'get' | 'all'>
/** The conditions for prices: whether the document buys or sells, its price group, and whether tax applies. */
export type Terms = { buys: boolean; priceGroup: unknown; isTaxFree: boolean }

const bomKinds = new Set<unknown>(['STUECKLISTE', 'STILLGELEGTE_STUECKLISTE', 'STAFFELPREISSTUECKLISTE'])
export const isBom = (article: Row) => bomKinds.has(article.artikelArt)

/**
 * Returns the parts of a bill of materials. They are made up: one of the next article, two of the one after it, three
 * of the third.
 */
const partsOf = (article: Row, articles: readonly Row[]) =>
  isBom(article)
    ? [1, 2, 3].map((count) => ({ count, article: articles[(Number(article.code) - 1 + count) % articles.length]! }))
    : []

const taxOf = ({ mwstCode }: Row, { isTaxFree }: Terms) => (isTaxFree ? 0 : mwstCode === 2 ? 7 : 19)

/** Rounds a price. Prices below one euro have four decimals. */
export const asPrice = (price: number) => {
  const parts = Math.abs(price) < 1 ? 1e4 : 100
  return Math.round(price * parts) / parts
}

/** The net price of one unit. Price groups for consumers contain gross prices. */
export function priceOf(article: Row, terms: Terms, { get }: Records) {
  if (terms.buys) return Number(article.einstandspreis ?? 0)
  const prices = (article.artikelPreise as { einzelpreise: Row[] }[]).flatMap(({ einzelpreise }) => einzelpreise)
  const price = Number(
    prices.find(({ preisgruppe }) => preisgruppe === terms.priceGroup)?.preis ?? article.euroNettopreis ?? 0,
  )
  if (!get('priceGroup', terms.priceGroup)?.bruttopreis) return price
  return asPrice(price / (1 + taxOf(article, { ...terms, isTaxFree: false }) / 100))
}

const accounts: Record<string, [field: string, entity: string]> = {
  sachkontoNummer: ['sachkonto', 'ledgerAccount'],
  kostenkonto: ['kostenkontoEntity', 'ledgerAccount'],
  kostenstelleNummer: ['kostenstelle1', 'costCenter'],
}
/** Adds the records of accounts and cost centres, which positions refer to by number. 0 means none. */
export function withAccounts(position: Row, numbers: string[], { all }: Records): Row {
  const next = { ...position }
  for (const name of numbers) {
    const [field, entity] = accounts[name] ?? []
    const number = Number(position[name])
    if (field && entity) next[field] = number ? (all(entity).find(({ nummer }) => nummer === number) ?? null) : null
  }
  return next
}
const revenues: Record<number, number> = { 19: 8400, 7: 8300, 0: 8125 }
const PURCHASES = 3400

export function positionOf(article: Row, terms: Terms, records: Records): Row {
  const mwst = taxOf(article, terms)
  const account = terms.buys ? { kostenkonto: PURCHASES } : { sachkontoNummer: revenues[mwst] }
  return withAccounts({ ...ofArticle(article, terms, records), mwst, ...account }, Object.keys(account), records)
}

const ofArticle = (article: Row, terms: Terms, records: Records): Row => ({
  positionsArt: 'STANDARD',
  artikelCode: article.code,
  artikelNummer: article.nummer,
  eigeneArtikelnummer: article.nummer,
  herstellernummer: article.herstellernummer,
  lieferantenCode: article.standardLieferantCode,
  kurztext: article.name,
  langtext: article.langtext,
  einheit: records.get('unit', article.einheitCode)?.name,
  einzelgewicht: article.gewicht,
  einzelpreis: priceOf(article, terms, records),
  ekPreis: article.einstandspreis,
  rabatt: 0,
  anzahl: 1,
})

/** The rows for a bill of materials in each of its six display styles. The bill itself comes first, if it has a row. */
export function bomPositions(
  article: Row,
  style: string,
  terms: Terms,
  records: Records,
  nextNumber: () => number,
): Row[] {
  const code = nextNumber()
  const parts = partsOf(article, records.all('article')).map(
    ({ article: part, count }): Row => ({
      ...positionOf(part, terms, records),
      code: nextNumber(),
      anzahl: count,
      slAnzahl: count,
    }),
  )
  const sumOfParts = (price: string) => sumOf(parts.map((part) => Number(part[price] ?? 0) * Number(part.anzahl)))
  // The same price in every style.
  const whole: Row = {
    ...positionOf(article, terms, records),
    code,
    positionsArt: 'STUECKLISTE',
    einzelpreis: sumOfParts('einzelpreis'),
    ekPreis: sumOfParts('ekPreis'),
  }
  const list = [whole.langtext, ...parts.map(({ kurztext }) => `- ${kurztext}`)].join('\n')
  const inside = parts.map((part) => ({ ...part, posCode: whole.code }))
  switch (style) {
    case 'BOM_STYLE_1': {
      const title = { code: whole.code, positionsArt: 'TITEL', kurztext: whole.kurztext, langtext: whole.kurztext }
      return [title, ...parts].map((row) => ({ ...row, setCode: whole.code }))
    }
    case 'BOM_STYLE_2':
      return parts
    case 'BOM_STYLE_3':
      return [{ ...whole, sLType: 'STUECKLISTE_OOHNE_SUB_POSITIONEN_IM_LANGTEXT' }]
    case 'BOM_STYLE_4':
      return [{ ...whole, langtext: list, sLType: 'STUECKLISTE_MIT_SUB_POSITIONEN_IM_LANGTEXT' }]
    case 'BOM_STYLE_5':
      return [
        { ...whole, langtext: list, sLType: 'STUECKLISTE_WIRD_ZU_ARTIKEL_MIT_SUB_POSITIONEN_IM_LANGTEXT' },
        ...inside,
      ]
    default:
      return [{ ...whole, sLType: 'STUECKLISTE_WIRD_ZU_ARTIKEL_OHNE_SUB_POSITIONEN_IM_LANGTEXT' }, ...inside]
  }
}
