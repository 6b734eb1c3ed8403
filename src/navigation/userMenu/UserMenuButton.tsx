import { Suspense } from 'react'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { useOpenOverlay } from '../../ui/stack/openOverlay.tsx'
import { ComingPart } from '../../ui/waiting/Coming.tsx'
import { lazyImport } from '../../ui/waiting/lazy.tsx'
import { useUnreadNotificationCount } from '../notifications/unreadNotifications.ts'
import css from './UserMenuButton.module.css'

const UserMenu = lazyImport(() => import('./UserMenu.tsx'), 'UserMenu')
const MOST_COUNTED = 20

/** The avatar at the end of the header with the number of unread notifications. Opens the user menu. */
export function UserMenuButton() {
  const t = useT()
  const user = useUser()
  const openOverlay = useOpenOverlay()
  const count = useUnreadNotificationCount()
  const unread = count > 0 ? `${t('COMMON.NOTIFICATIONS')}: ${count}` : ''
  return (
    <button
      type="button"
      className={css.button}
      aria-label={[t('NAVIGATION.PROFILE'), unread].filter(Boolean).join(', ')}
      aria-haspopup="dialog"
      onPointerEnter={() => void UserMenu.preload()}
      onFocus={() => void UserMenu.preload()}
      onClick={() =>
        openOverlay({
          view: (
            <Suspense fallback={<ComingPart />}>
              <UserMenu />
            </Suspense>
          ),
          breadcrumbTitle: user?.shortName,
          withBreadcrumbs: true,
          width: 'profile',
        })
      }
    >
      <UserAvatar userId={user?.benutzerCode} size="xl" />
      {count > 0 && <span className={css.badge}>{count > MOST_COUNTED ? `${MOST_COUNTED}+` : count}</span>}
    </button>
  )
}
