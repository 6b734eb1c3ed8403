import type { ListCard } from '../tables/columns.ts'

/** A card that starts with the picture of a user, in most lists the owner of the record, and names the company. */
export const ownerCard = (card: Omit<ListCard, 'icon'>, user = 'user'): ListCard => ({
  second: ['businessPartner.data.id'],
  ...card,
  icon: `${user}.id2`,
  extra: [{ id: `${user}.id2`, accessor: `${user}.id`, title: '', width: 0, cell: 'UserIcon' }, ...(card.extra ?? [])],
})
