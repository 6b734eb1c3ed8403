import { trackEvent } from '../core/analytics.ts'
import { useActivePathname } from '../core/tenant.tsx'
import { type TextKey, useT } from '../i18n/texts.ts'
import { useScreens } from '../ui/screens.tsx'
import css from './DesktopNavigation.module.css'
import { NavigationItem } from './NavigationItem.tsx'

/** The main sections; one is shown as soon as there is a page for it. */
const sections = [
  { title: 'NAVIGATION.HOME', path: '/home' },
  { title: 'NAVIGATION.CUSTOMER', path: '/customers' },
  { title: 'NAVIGATION.SUPPLIER', path: '/suppliers' },
  { title: 'NAVIGATION.PROJECT', path: '/projects' },
  { title: 'NAVIGATION.MORE', path: '/more' },
] satisfies { title: TextKey; path: string }[]

export function DesktopNavigation() {
  const t = useT()
  const { hasScreen } = useScreens()
  const { activePathname } = useActivePathname()
  return (
    <nav className={css.sections}>
      {sections
        .filter(({ path }) => hasScreen(path))
        .map(({ title, path }) => (
          <NavigationItem
            key={path}
            title={t(title)}
            href={path}
            active={`${activePathname}/`.startsWith(`${path}/`)}
            onClick={() => trackEvent('MainNavigationTap', { entryPoint: title })}
          />
        ))}
    </nav>
  )
}
