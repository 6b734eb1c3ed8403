import type { CardLine, ListCard } from '../tables/schema.ts'

/** Lines that the cards of activities, mails and documents share. */
export const companyLine: CardLine = {
  key: 'firm',
  title: 'COMMON.BUSINESSPARTNER',
  columns: ['businessPartner.data.number', 'businessPartner.data.id'],
}
export const projectLine: CardLine = { key: 'pro', title: 'COMMON.PROJECT', columns: ['project.number', 'project.id'] }

/** A card that starts with the picture of the record's owner. */
export const ownerCard = (card: Omit<ListCard, 'icon' | 'extra' | 'lines'>): ListCard => ({
  ...card,
  icon: 'user.id2',
  extra: [{ id: 'user.id2', accessor: 'user.id', title: '', width: 0, cell: 'UserIcon' }],
  lines: [companyLine, projectLine],
})
