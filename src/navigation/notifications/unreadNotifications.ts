import { useDataProvider } from '../../data/useDataProvider.ts'
import type { RecordOf } from '../../model/fields.ts'

/** Small, because every page asks for it again after each change. */
const unread = {
  id: null,
  notificationType: null,
  object: {
    mention: {
      parentObject: each(mentionedKinds, { id: null }),
    },
  },
} as const

/** How much the user has not read yet; beyond a hundred it is as good as a hundred. */
export function useUnreadNotificationCount() {
  const { data } = useDataProvider({
    operationName: 'GetUnreadNotifications',
    live: true,
    entity: 'notification',
    data: unread,
    filter: [{ isRead: { $eq: false } }],
    sort: [{ field: 'insertTime', direction: 'DESCENDING' }],
  })
  return data.filter((one) => one && hasRecord(one)).length
}

type Unread = Pick<RecordOf<'notification', typeof unread>, 'notificationType'> & { object: unknown }

/** False for a mention in a record that has been deleted since. */
export const hasRecord = ({ notificationType, object }: Unread) =>
  notificationType !== 'MENTION' || !!(object as { parentObject?: unknown } | null)?.parentObject

import { each } from '../../lib/each.ts'
import { mentionedKinds } from '../../model/entities/history.ts'
