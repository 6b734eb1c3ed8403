import { Calendar, Timer } from 'lucide-react'
import { Suspense } from 'react'
import { useCustomBackgroundsContext } from '../data/backgrounds.tsx'
import { type TextKey, useT } from '../i18n/texts.ts'
import { BackgroundImage } from '../ui/BackgroundImage.tsx'
import { IconButtonWithTooltip } from '../ui/IconButtonWithTooltip.tsx'
import { useScreens } from '../ui/screens.tsx'
import css from './AppHeader.module.css'
import { DesktopNavigation } from './DesktopNavigation.tsx'
import { HeaderSearch } from './HeaderSearch.tsx'
import { Logo } from './Logo.tsx'
import { UserMenuButton } from './userMenu/UserMenuButton.tsx'

/** Pages that are one click away from everywhere. */
const shortcuts = [
  { path: '/more/calendar', title: 'NAVIGATION.CALENDAR', Icon: Calendar },
  { path: '/more/timetracking', title: 'NAVIGATION.TIMETRACKING', Icon: Timer },
] satisfies { path: string; title: TextKey; Icon: unknown }[]

/** The bar above every page on wide screens. */
export function AppHeader() {
  const t = useT()
  const { hasScreen, headerTools } = useScreens()
  const { activeBackground } = useCustomBackgroundsContext()
  return (
    // The kit keeps elements of this class in place while a dialog locks the page.
    <header className={`mui-fixed ${css.header}`}>
      <BackgroundImage src={activeBackground?.url} blend="auto" />
      <Logo className={css.logo} />
      <DesktopNavigation />
      {shortcuts
        .filter(({ path }) => hasScreen(path))
        .map(({ path, title, Icon }) => (
          <IconButtonWithTooltip
            key={path}
            className={css.shortcut}
            href={path}
            icon={<Icon size={20} />}
            tooltip={t(title)}
          />
        ))}
      <Suspense>
        {headerTools.map((Tool, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the table is a constant
          <Tool key={index} />
        ))}
      </Suspense>
      <HeaderSearch />
      <UserMenuButton />
    </header>
  )
}
