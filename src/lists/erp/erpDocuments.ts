import type { ListCard, RowRule } from '../../tables/columns.ts'
import { ownerCard } from '../ownerCard.ts'

/** A frozen and closed document is finished. A frozen one waits for the next step. */
export const documentRows: RowRule[] = [
  { when: { isClosed: true, frozen: true }, look: 'isStruckThrough' },
  { when: { isClosed: false, frozen: true }, look: 'isShade1' },
]

/** A card with the picture of the document's author, its subject, number, company, amount and date. */
export const documentCard = ({ user = 'user', number = 'number', ...card }: Partial<DocumentCard> = {}) =>
  ownerCard(
    { title: 'note', second: [number, 'businessPartnerContactCombined.businessPartner.data.id'], ...card },
    user,
  )
interface DocumentCard extends Pick<ListCard, 'above' | 'below'> {
  user: 'user' | 'user2'
  number: string
}
