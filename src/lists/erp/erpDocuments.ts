import type { ListCard, RowRule } from '../../tables/schema.ts'
import { projectLine } from '../cardLines.ts'

/** Frozen and closed is done with; frozen alone waits for what comes next. */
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

/** The picture of whoever writes the document, its subject, and what it comes to. */
export const documentCard = ({
  owner = 'user',
  receipt,
  lines = [partnerLine, projectLine],
}: {
  owner?: 'user' | 'user2'
  /** The columns of number and amount. */
  receipt: string[]
  lines?: ListCard['lines']
}): ListCard => ({
  icon: `${owner}.id2`,
  title: 'note',
  extra: [{ id: `${owner}.id2`, accessor: `${owner}.id`, title: '', width: 0, cell: 'UserIcon' }],
  lines: [...lines, { key: 'doc', title: 'MASK.RECEIPT', columns: receipt }],
})
