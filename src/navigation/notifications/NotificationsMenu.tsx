import { ArrowRight, CheckCheck } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/IconButtonWithTooltip.tsx'
import text from '../../ui/text.module.css'
import { type Notification, useNotifications } from './latestNotifications.ts'
import { NotificationItem } from './NotificationItem.tsx'
import css from './NotificationsMenu.module.css'
import { useNotificationActions } from './useNotificationActions.ts'

const SHOWN = 20
/** However little room there is. */
const LEAST_VISIBLE = 3

/** The newest notifications, those of one record together; nothing when there are none. */
export function NotificationsMenu({ className = '', onClose }: { className?: string; onClose: () => void }) {
  const t = useT()
  const { data, total, loading } = useNotifications({ pageSize: SHOWN })
  const { openNotifications, markAllAsRead } = useNotificationActions()
  // While they are on their way, their place is kept: what stands below must not jump.
  const isAwaited = loading && !data.length
  if (!data.length && !isAwaited) return null
  const groups = groupByRecord(data)
  const least = isAwaited ? LEAST_VISIBLE : Math.min(LEAST_VISIBLE, groups.length)
  return (
    <section className={`${css.menu} ${className}`} style={{ minHeight: `${2.25 + least * 3.5}rem` }}>
      <header className={css.head}>
        <h2 className={text.heading4}>{t('COMMON.NOTIFICATIONS')}</h2>
        <IconButtonWithTooltip
          icon={<CheckCheck size={20} />}
          tooltip={t('NOTIFICATIONS.MARK_ALL_AS_READ')}
          onClick={() => void markAllAsRead()}
        />
        <IconButtonWithTooltip
          href="/more/notifications"
          icon={<ArrowRight size={20} />}
          tooltip={t('NOTIFICATIONS.SHOW_ALL')}
          onClick={onClose}
        />
      </header>
      <div className={css.list}>
        {isAwaited && <div className={css.awaited} />}
        {groups.map((group) => (
          <NotificationItem
            key={group[0].id}
            notification={group[0]}
            count={group.length}
            onClick={() => openNotifications(group)}
          />
        ))}
        {total > SHOWN && (
          <BaseActionButton
            className={css.more}
            href="/more/notifications"
            title={t('USER.NOTIFICATIONS_MORE', { count: total - SHOWN })}
            onClick={onClose}
          />
        )}
      </div>
    </section>
  )
}

/** The groups stand in the order of their newest members. */
function groupByRecord(notifications: readonly Notification[]) {
  const groups = new Map<string, [Notification, ...Notification[]]>()
  for (const one of notifications) {
    const record = [one.parentObjectType, one.parentObjectId, one.parentObjectCode].join()
    const group = groups.get(record)
    if (group) group.push(one)
    else groups.set(record, [one])
  }
  return [...groups.values()]
}
