import type { ErpPositionsArt } from '../../data/enums.ts'
import type { AnyRecord } from '../../data/request.ts'
import { isTakenApart } from '../articles/bom.ts'

type Kinds = readonly (ErpPositionsArt | null | undefined)[]

const texts: Kinds = ['TEXTZEILE', 'TITEL']
const bills: Kinds = ['STUECKLISTE', 'INTERNE_STUECKLISTE']
const sums: Kinds = ['ZWISCHENSUMME', 'TITELSUMME']

/** These rows only have a text. */
export const isText = ({ positionKind }: AnyRecord) => texts.includes(positionKind) || isSum({ positionKind })
export const isSum = ({ positionKind }: AnyRecord) => sums.includes(positionKind)
export const isPageBreak = ({ positionKind }: AnyRecord) => positionKind === 'SEITENUMBRUCH'
/** The row in which the user chooses the content of a new position. */
export const isPlaceholder = (position: AnyRecord) => !!position.isPlaceholder
/** A text in place of the total also replaces the discount. */
export const hasDiscount = (position: AnyRecord) =>
  !!position.discount && !position.insteadOfTotalPrice && !isText(position)
/** The parts of a bill of materials follow it and have its id as their `posId`. */
export const isBom = ({ positionKind, posId }: AnyRecord) => bills.includes(positionKind) && !posId

const figures = ['amount', 'unit', 'singlePriceNet', 'discount', 'insteadOfTotalPrice']

/** The unit of a number in a position: prices are per piece, hour or metre. */
export function unitOf({ unit }: AnyRecord, field: string, currency = '') {
  if (field === 'amount' || field === 'partsListAmount') return String(unit ?? '')
  if (field === 'singlePriceNet' || field === 'purchasePrice') return `${currency}/${unit ?? ''}`
  return field === 'discount' || field === 'vat' ? '%' : undefined
}

const totals = ['totalPriceNet', 'totalPriceGross']

/** Whether a field has a meaning in this kind of row. */
export const shows = (position: AnyRecord, field: string) =>
  !(figures.includes(field) && isText(position)) &&
  !(field === 'totalPriceNet' && texts.includes(position.positionKind)) &&
  // The bill of materials includes the totals of its parts.
  !(totals.includes(field) && position.posId) &&
  !(field === 'number' && isSum(position))

/** In this style the server writes the list of parts into the article's text. */
const PARTS_IN_TEXT = 'STUECKLISTE_WIRD_ZU_ARTIKEL_MIT_SUB_POSITIONEN_IM_LANGTEXT'

/** Whether the parts of a bill of materials take this field from it. */
export const appliesToParts = (field: string) => field === 'amount' || field === 'discount'

/** Whether a cell of this row can be edited, provided that its column has an editor. */
export function canEdit(position: AnyRecord, field: string) {
  if (isPageBreak(position)) return false
  // The article is still being looked up, or was not found.
  if (position.searchText && field === 'longtext') return false
  if (isText(position)) return field === 'longtext'
  // The amount of a part follows from that of its bill of materials, unless the document only has the amount.
  if (position.posId) return field !== 'amount' || !('partsListAmount' in position)
  if (field === 'partsListAmount') return false
  if (position.positionKind !== 'STUECKLISTE') return true
  // What was typed before the article was found must be removed again if the parts cannot take it.
  if (isTakenApart(position.bomStyle)) return position.isFilledInFirst || appliesToParts(field)
  if (field === 'longtext') return position.partsListType !== PARTS_IN_TEXT
  return field !== 'singlePriceNet'
}
