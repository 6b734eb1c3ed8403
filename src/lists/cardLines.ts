import type { CardLine, ListCard } from '../tables/schema.ts'

/** What the cards of activities, mail and files say in the same words. */
export const companyLine: CardLine = {
  key: 'firm',
  title: 'COMMON.BUSINESSPARTNER',
  columns: ['businessPartner.data.number', 'businessPartner.data.id'],
}
export const projectLine: CardLine = { key: 'pro', title: 'COMMON.PROJECT', columns: ['project.number', 'project.id'] }

/** Begins with the picture of whoever the record belongs to. */
export const ownerCard = (card: Omit<ListCard, 'icon' | 'extra' | 'lines'>): ListCard => ({
  ...card,
  icon: 'user.id2',
  extra: [{ id: 'user.id2', accessor: 'user.id', title: '', width: 0, cell: 'UserIcon' }],
  lines: [companyLine, projectLine],
})
