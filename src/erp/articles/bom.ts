import type { AnyRecord } from '../../data/request.ts'
import type { EntityType } from '../../model/index.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'

/** The styles in which a bill of materials can be added to a document. */
export const bomStyles = [
  'BOM_STYLE_1',
  'BOM_STYLE_2',
  'BOM_STYLE_3',
  'BOM_STYLE_4',
  'BOM_STYLE_5',
  'BOM_STYLE_6',
] as const
export type BomStyle = (typeof bomStyles)[number]

/** In these styles only the parts are positions, so the bill of materials has no values of its own. */
export const isTakenApart = (style: BomStyle | undefined) => style === 'BOM_STYLE_1' || style === 'BOM_STYLE_2'

/** The styles by the names that the server uses in an article's settings. */
const styleByMode: Partial<Record<string, BomStyle>> = {
  NUR_KOMPONENTEN_EINFUEGEN_MIT_STUECKLISTE_ALS_TITEL: 'BOM_STYLE_1',
  NUR_KOMPONENTEN_EINFUEGEN: 'BOM_STYLE_2',
  STUECKLISTE_OOHNE_SUB_POSITIONEN_IM_LANGTEXT: 'BOM_STYLE_3',
  STUECKLISTE_MIT_SUB_POSITIONEN_IM_LANGTEXT: 'BOM_STYLE_4',
  STUECKLISTE_WIRD_ZU_ARTIKEL_MIT_SUB_POSITIONEN_IM_LANGTEXT: 'BOM_STYLE_5',
  STUECKLISTE_WIRD_ZU_ARTIKEL_OHNE_SUB_POSITIONEN_IM_LANGTEXT: 'BOM_STYLE_6',
}

const bomKinds = ['STUECKLISTE', 'STILLGELEGTE_STUECKLISTE', 'STAFFELPREISSTUECKLISTE']

/** The fields that must be loaded before an article can be added to a document. */
export const articlePositionFields = {
  articleKind: null,
  slModes: [{ id: null, itemId: null, slMode: null, bzObjType: null }],
} as const

/** The user's last choice, stored separately for sales and purchase documents. */
export interface LastChoice {
  variant: BomStyle
  noShow: boolean
}

/**
 * Returns how an article is added to a document: unchanged, in a certain style, or in one that the user is asked for.
 * Articles with the styles 5 and 6 are refused, because the program does not support these yet.
 */
export function entryOf(
  { articleKind, slModes }: AnyRecord,
  entity: EntityType,
  last: LastChoice | null,
): BomStyle | 'asIs' | 'ask' | 'refused' {
  if (!bomKinds.includes(articleKind)) return 'asIs'
  const documentType = ObjectTypeByEntity[entity]
  const mode = slModes?.find(({ bzObjType }: AnyRecord) => bzObjType === documentType)?.slMode
  const own = styleByMode[mode]
  if (own) return own === 'BOM_STYLE_5' || own === 'BOM_STYLE_6' ? 'refused' : own
  return last?.noShow ? last.variant : 'ask'
}
