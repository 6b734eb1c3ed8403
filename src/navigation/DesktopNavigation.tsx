/*
 * Builds the main navigation from home, one link per entry of `sections`, and more. Each render
 * drops the paths that `hasScreen` refuses and translates the remaining titles. A tap reports the
 * text key, not the translation, so the event is the same in each language.
 */
import { trackEvent } from '../core/analytics.ts'
import { useChosenPathname } from '../core/tenant.tsx'
import { type TextKey, useT } from '../i18n/texts.ts'
import { useScreens } from '../ui/screens/screens.tsx'
import { sections } from '../ui/screens/sections.ts'
import css from './DesktopNavigation.module.css'
import { NavigationItem } from './NavigationItem.tsx'

/** Items without an existing page are hidden. */
const items: { title: TextKey; path: string }[] = [
  { title: 'NAVIGATION.HOME', path: '/home' },
  ...Object.values(sections).map(({ title, segment }) => ({ title, path: `/${segment}` })),
  { title: 'NAVIGATION.MORE', path: '/more' },
]

export function DesktopNavigation() {
  const t = useT()
  const { hasScreen } = useScreens()
  // The comparison below adds a slash to both sides, so that only whole segments match: `/home/x/`
  // starts with `/home/`, but `/homes/` does not.
  const chosenPathname = useChosenPathname()
  return (
    <nav className={css.sections}>
      {items
        .filter(({ path }) => hasScreen(path))
        .map(({ title, path }) => (
          <NavigationItem
            key={path}
            title={t(title)}
            href={path}
            active={`${chosenPathname}/`.startsWith(`${path}/`)}
            onClick={() => trackEvent('MainNavigationTap', { entryPoint: title })}
          />
        ))}
    </nav>
  )
}
