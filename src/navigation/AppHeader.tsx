import { Calendar, type LucideIcon, Timer } from 'lucide-react'
import { useCustomBackgroundsContext } from '../data/backgrounds.tsx'
import { type TextKey, useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { IconButtonWithTooltip } from '../ui/buttons/IconButtonWithTooltip.tsx'
import { BackgroundImage } from '../ui/look/BackgroundImage.tsx'
import { useScreens } from '../ui/screens/screens.tsx'
import { Later, lazyImport, MissingUnseen } from '../ui/waiting/lazy.tsx'
import css from './AppHeader.module.css'
import { DesktopNavigation } from './DesktopNavigation.tsx'
import { HeaderSearch } from './HeaderSearch.tsx'
import { Logo } from './Logo.tsx'
import { UserMenuButton } from './userMenu/UserMenuButton.tsx'

const FavoriteLinksBar = lazyImport(() => import('./favorites/FavoriteLinksBar.tsx'), 'FavoriteLinksBar', MissingUnseen)

/** Shortcuts in the header. On wide screens, the time tracker of the header replaces the one marked `isReplaced`. */
const shortcuts: { path: string; title: TextKey; Icon: LucideIcon; isReplaced?: boolean }[] = [
  { path: '/more/calendar', title: 'NAVIGATION.CALENDAR', Icon: Calendar },
  { path: '/more/timetracking', title: 'NAVIGATION.TIMETRACKING', Icon: Timer, isReplaced: true },
]

/** The header above every page, on wide screens only. */
export function AppHeader() {
  const t = useT()
  const { hasScreen, headerTools } = useScreens()
  const isWide = useIsScreenFrom('xl')
  return (
    // The kit keeps the position of elements with this class when a dialog hides the scroll bar.
    <header className={`mui-fixed ${css.header}`}>
      <Picture />
      <Logo className={css.logo} />
      <DesktopNavigation />
      <div className={css.later}>
        {/* Appear together after the page has loaded, because the links use the width that the tools leave free. */}
        <Later>
          <FavoriteLinksBar />
          {isWide &&
            headerTools.map((Tool, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: the table is a constant
              <Tool key={index} />
            ))}
        </Later>
      </div>
      {shortcuts
        .filter(({ path, isReplaced }) => hasScreen(path) && !(isReplaced && isWide))
        .map(({ path, title, Icon }) => (
          <IconButtonWithTooltip
            key={path}
            className={css.shortcut}
            href={path}
            icon={<Icon size={20} />}
            tooltip={t(title)}
          />
        ))}
      <HeaderSearch />
      <UserMenuButton />
    </header>
  )
}

/** A separate component, so that the header is not redrawn when the picture arrives. */
function Picture() {
  const { activeBackground } = useCustomBackgroundsContext()
  return <BackgroundImage src={activeBackground?.url} blend="auto" />
}
