import { Bell, MailX } from 'lucide-react'
import { DateTime } from 'luxon'
import { formatDateTime } from '../../i18n/dates.ts'
import { MarkedText } from '../../i18n/MarkedText.tsx'
import { entityName, t, useT } from '../../i18n/texts.ts'
import text from '../../ui/look/text.module.css'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { type Notification, type NotificationTarget, notificationTarget } from './latestNotifications.ts'
import css from './NotificationItem.module.css'

interface Props {
  notification: Notification
  /** The number of notifications about the same record. */
  count?: number
  onClick: () => void
}

export function NotificationItem({ notification, count = 1, onClick }: Props) {
  const t = useT()
  const { notificationType, fromUser, insertTime, isRead } = notification
  const target = notificationTarget(notification)
  const isMention = notificationType === 'MENTION'
  return (
    <button type="button" className={css.item} data-unread={isRead ? undefined : ''} onClick={onClick}>
      <span className={css.icon} aria-hidden>
        {notificationType === 'FAILED_SAVE_SEND_MAIL_JOB' ? (
          <MailX className={css.failed} aria-hidden />
        ) : fromUser ? (
          <UserAvatar userId={fromUser.id} />
        ) : (
          <Bell aria-hidden />
        )}
        {isMention && count > 1 && <span className={css.count}>{count}</span>}
      </span>
      <span className={css.title}>{target?.title || t(isMention ? 'COMMON.MENTION' : 'COMMON.NOTIFICATION')}</span>
      <time className={css.time} dateTime={insertTime}>
        {timeLabel(insertTime)}
      </time>
      <span className={css.lines}>
        <span className={text.ellipsis}>
          <Reason notification={notification} target={target} />
        </span>
        {contextOf(target).map((name) => (
          <span key={name} className={text.ellipsis}>
            {name}
          </span>
        ))}
      </span>
    </button>
  )
}

/** The names of the record's customer, supplier and project, one per line. */
export const contextOf = (target: NotificationTarget | undefined) =>
  [target?.customer, target?.supplier, target?.project].flatMap((one) => (one?.name ? [one.name] : []))

function Reason({ notification, target }: { notification: Notification; target?: NotificationTarget }) {
  const t = useT()
  const { notificationType, fromUser } = notification
  if (notificationType === 'FAILED_SAVE_SEND_MAIL_JOB') return t('NOTIFICATION.EMAIL_SEND_FAILED_TEXT')
  if (notificationType !== 'MENTION') return t('NOTIFICATION.UNKNOWN_TEXT')
  const entity = target ? entityName(target.entity) : t('COMMON.MENTION')
  return <MarkedText text="NOTIFICATION.USER_MENTIONED_TEXT" values={{ user: fromUser?.displayName, entity }} />
}

function timeLabel(insertTime: string) {
  const time = DateTime.fromISO(insertTime)
  const today = DateTime.now().startOf('day')
  if (time >= today.plus({ days: 1 })) return formatDateTime(time, 'DATE_TIME_SIMPLE')
  if (time >= today) return formatDateTime(time, 'TIME_SIMPLE')
  if (time >= today.minus({ days: 1 })) return t('DATE_TIME.yesterday')
  return formatDateTime(time, 'DATE_SIMPLE_2YEAR')
}
