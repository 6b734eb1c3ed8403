import { gql } from '@apollo/client'
import { useApolloClient } from '@apollo/client/react'
import { notify } from '../../core/notify.ts'
import { useEntityEventsContext } from '../../data/events.tsx'
import { t } from '../../i18n/texts.ts'
import { EntityByObjectType } from '../../model/objectTypes.ts'
import { useScreens } from '../../ui/screens/screens.tsx'
import { useMaskModal } from '../../ui/screens/useMaskModal.tsx'
import type { Notification } from './latestNotifications.ts'

export function useNotificationActions() {
  const client = useApolloClient()
  const { change } = useEntityEventsContext()
  const openMask = useMaskModal()
  const { masks, previews } = useScreens()

  const setRead = (variables: { notificationIds?: { entityId: string }[]; all?: boolean }) =>
    change(client.mutate({ mutation: SET_READ, variables }), () => ({ type: 'upsert', entity: 'notification' })).catch(
      // The GraphQL client has shown a message, and the notifications stay unread.
      () => {},
    )
  return {
    markAllAsRead: () => setRead({ all: true }),
    /** Marks notifications of one record as read and opens the record. */
    openNotifications: (group: readonly Notification[]) => {
      const unread = group.filter(({ isRead }) => !isRead)
      if (unread.length) void setRead({ notificationIds: unread.map(({ id }) => ({ entityId: id })) })
      const record = group[0] && recordOf(group[0])
      if (record && (masks[record.entity] || previews[record.entity])) openMask(record)
      else notify({ text: t('NOTIFICATIONS.CANNOT_OPEN'), variant: 'info' })
    },
  }
}

const SET_READ = gql`
  mutation SetNotificationRead($notificationIds: [InputNotificationKey], $all: Boolean) {
    setNotificationRead(notificationIds: $notificationIds, all: $all)
  }
`

/** The record in whose history the user was mentioned. */
type Mention = Pick<Notification, 'parentObjectType' | 'parentObjectCode' | 'parentObjectId'>

/** Undefined if the notification is about an unknown kind of record. */
function recordOf({ notificationType, object }: Notification) {
  if (notificationType === 'MENTION') {
    const { parentObjectType, parentObjectCode, parentObjectId } = object as Mention
    const entity = EntityByObjectType[parentObjectType]
    return entity && { entity, id: parentObjectCode ?? parentObjectId, params: { tab: 'history' } }
  }
  const mail = (object as { createdMail?: { id: number | string } | null } | null)?.createdMail
  return notificationType === 'FAILED_SAVE_SEND_MAIL_JOB' && mail
    ? { entity: 'eMail' as const, id: mail.id }
    : undefined
}
