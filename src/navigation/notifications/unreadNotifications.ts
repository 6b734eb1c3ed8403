import { useDataProvider } from '../../data/useDataProvider.ts'
import { each } from '../../lib/each.ts'
import { mentionedKinds } from '../../model/entities/history.ts'
import type { RecordOf } from '../../model/fields.ts'

/** As few fields as possible, because every page reloads them after each change. */
const unread = {
  id: null,
  notificationType: null,
  object: {
    mention: {
      parentObject: each(mentionedKinds, { id: null }),
    },
  },
} as const

/** The number of unread notifications, up to one hundred. */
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

/** False for a mention in a deleted record. */
export const hasRecord = ({ notificationType, object }: Unread) =>
  notificationType !== 'MENTION' || !!(object as { parentObject?: unknown } | null)?.parentObject
