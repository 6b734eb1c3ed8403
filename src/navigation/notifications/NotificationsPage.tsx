import { CheckCheck } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { type DateSection, mapWithDateSections } from '../../i18n/dates.ts'
import { useT } from '../../i18n/texts.ts'
import { useRemToPx } from '../../lib/dom.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { PageBackButton } from '../../ui/buttons/PageBackButton.tsx'
import { VirtualList } from '../../ui/lists/VirtualList.tsx'
import page from '../../ui/look/page.module.css'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import text from '../../ui/look/text.module.css'
import { PageScroller } from '../../ui/screens/keptPlaces.tsx'
import { ComingLines } from '../../ui/waiting/Coming.tsx'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { type Notification, notificationTarget, useNotifications } from './latestNotifications.ts'
import { contextOf, NotificationItem } from './NotificationItem.tsx'
import css from './NotificationsPage.module.css'
import { useNotificationActions } from './useNotificationActions.ts'

/** All notifications of the user. */
export function NotificationsPage() {
  const t = useT()
  const { markAllAsRead } = useNotificationActions()
  useDocumentTitle(t('NOTIFICATIONS.TITLE'))
  return (
    <div className={page.page}>
      <header className={`${page.head} ${page.ruled}`}>
        <PageBackButton href="/more" />
        <h1 className={`${text.heading3} ${css.title}`}>{t('NOTIFICATIONS.TITLE')}</h1>
        <BaseActionButton
          className={css.all}
          aria-label={t('NOTIFICATIONS.MARK_ALL_AS_READ')}
          icon={<CheckCheck size={20} />}
          title={t('NOTIFICATIONS.MARK_ALL_AS_READ')}
          onClick={() => void markAllAsRead()}
        />
      </header>
      <NotificationList />
    </div>
  )
}

const PAGE_SIZE = 50

function NotificationList() {
  const t = useT()
  const [scroller, setScroller] = useState<HTMLElement | null>(null)
  const { openNotifications } = useNotificationActions()
  const { data, total, loadedCount, loading, failed, refetch, fetchMore } = useNotifications({ pageSize: PAGE_SIZE })
  const rows = mapWithDateSections({
    items: data,
    getDate: ({ insertTime }) => insertTime,
    mapFn: (notification, section): Row => ({ notification, section }),
  })
  const rem = useRemToPx(100) / 100
  const hasMore = loadedCount < total

  if (failed && !rows.length)
    return (
      <div className={page.reading}>
        <div>
          <FailedAlert onTryAgain={refetch} />
        </div>
      </div>
    )
  if (!loading && !rows.length && !hasMore)
    return (
      <div className={page.reading}>
        <p className={css.empty}>{t('NOTIFICATIONS.EMPTY')}</p>
      </div>
    )
  if (!rows.length && !hasMore)
    return (
      <div className={page.reading}>
        <div>
          <ComingLines count={8} />
        </div>
      </div>
    )
  return (
    <PageScroller ref={setScroller} className={page.reading}>
      <VirtualList
        scroller={scroller}
        count={rows.length + (hasMore ? 1 : 0)}
        itemHeight={(index) => heightOf(rows[index]) * rem}
        onRange={() => {}}
      >
        {(index) => {
          const row = rows[index]
          if (!row) {
            const loadMore = () => void fetchMore(loadedCount, loadedCount + PAGE_SIZE - 1)
            return <Placeholder key={loadedCount} onShown={loadMore} />
          }
          return (
            <>
              {row.section.isSectionStart && <TitledDivider className={css.section} title={row.section.sectionLabel} />}
              <NotificationItem notification={row.notification} onClick={() => openNotifications([row.notification])} />
            </>
          )
        }}
      </VirtualList>
    </PageScroller>
  )
}

/** Replaces a row that has not loaded yet. */
function Placeholder({ onShown }: { onShown: () => void }) {
  const shown = useEffectEvent(onShown)
  useEffect(() => shown(), [])
  return <div className={css.placeholder} />
}

interface Row {
  notification: Notification
  section: DateSection
}

/** In rem. Computed, so that rows do not have to be measured. */
const heightOf = (row: Row | undefined) =>
  row
    ? 3.5 + contextOf(notificationTarget(row.notification)).length + (row.section.isSectionStart ? SECTION_HEIGHT : 0)
    : 3.5
const SECTION_HEIGHT = 2
