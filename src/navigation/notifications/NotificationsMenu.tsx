import { ArrowRight, CheckCheck } from 'lucide-react'
import { useT } from '../../i18n/texts.ts'
import { groupedBy } from '../../lib/groupedBy.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import text from '../../ui/look/text.module.css'
import { ComingLines } from '../../ui/waiting/Coming.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { type Notification, useNotifications } from './latestNotifications.ts'
import { NotificationItem } from './NotificationItem.tsx'
import css from './NotificationsMenu.module.css'
import { useNotificationActions } from './useNotificationActions.ts'

const SHOWN = 20
/** The minimum number of visible notifications. */
const LEAST_VISIBLE = 3

/** The latest notifications, grouped by record. Renders nothing if there are none. */
export function NotificationsMenu({ className = '', onClose }: { className?: string; onClose: () => void }) {
  const t = useT()
  const { data, total, loading, failed, refetch } = useNotifications({ pageSize: SHOWN })
  const { openNotifications, markAllAsRead } = useNotificationActions()
  // Reserves the space while loading, so that the content below does not jump.
  const isAwaited = loading && !data.length
  if (!data.length && !isAwaited && !failed) return null
  // Sorted by the latest notification of each group.
  const groups = [...groupedBy(data, recordOf).values()]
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
        {isAwaited && (
          <div className={css.awaited}>
            <ComingLines count={6} />
          </div>
        )}
        {failed && !data.length && <FailedAlert onTryAgain={refetch} />}
        {groups.map((group) => (
          <NotificationItem
            key={group[0]!.id}
            notification={group[0]!}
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

const recordOf = ({ parentObjectType, parentObjectId, parentObjectCode }: Notification) =>
  [parentObjectType, parentObjectId, parentObjectCode].join()
