import type { ListCard, RowRule } from '../../tables/schema.ts'
import { projectLine } from '../cardLines.ts'

/** A frozen and closed document is finished. A frozen one waits for the next step. */
export const documentRows: RowRule[] = [
  { when: { isClosed: true, frozen: true }, look: 'isStruckThrough' },
  { when: { isClosed: false, frozen: true }, look: 'isShade1' },
]

const partner = 'businessPartnerContactCombined.businessPartner.data'
const partnerLine = {
  key: 'firm',
  title: 'COMMON.BUSINESSPARTNER',
  columns: [`${partner}.number`, `${partner}.id`],
} satisfies NonNullable<ListCard['lines']>[number]

/** A card with the picture of the document's author, its subject and its amount. */
export const documentCard = ({
  owner = 'user',
  receipt,
  lines = [partnerLine, projectLine],
}: {
  owner?: 'user' | 'user2'
  /** The columns of the number and the amount. */
  receipt: string[]
  lines?: ListCard['lines']
}): ListCard => ({
  icon: `${owner}.id2`,
  title: 'note',
  extra: [{ id: `${owner}.id2`, accessor: `${owner}.id`, title: '', width: 0, cell: 'UserIcon' }],
  lines: [...lines, { key: 'doc', title: 'MASK.RECEIPT', columns: receipt }],
})
