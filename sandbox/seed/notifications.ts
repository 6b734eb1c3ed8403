// The demo user's notifications: mentions by colleagues.
import { type Kit, seedKit } from './kit.ts'

export function seedNotifications({ put, get, day }: Kit) {
  const mention = (index: number, parentObjectType: string, parentObject: object | null, parentObjectCode: number) => ({
    id: `00000000-0000-4000-9000-${String(index).padStart(12, '0')}`,
    notificationType: 'MENTION',
    parentObjectType,
    parentObjectCode,
    ownerUserCode: 1,
    fromUserCode: (index % 5) + 2,
    isRead: index > 3,
    insertTime: day(-index, 9),
    updateTime: day(-index, 9),
    object: {
      __typename: 'Mention',
      id: `mention-${index}`,
      parentObjectType,
      parentObjectCode,
      parentObject,
    },
  })
  put('notification', [
    mention(1, 'KUNDE', get('customer', 1), 1),
    mention(2, 'LIEFERANT', get('supplier', 1), 1),
    // The record was deleted.
    mention(3, 'KUNDE', null, 999_999),
    ...seedKit.many(60, (index) => mention(index + 3, 'KUNDE', get('customer', index), index)),
  ])
}
