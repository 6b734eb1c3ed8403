/*
 * Renders the bar and decides for each item where it leads. The chosen pathname is first reduced
 * to one path of the bar, `current`. This path both marks an item and helps to choose its link,
 * together with the section used last from `useRoutesMeta`. The profile item is drawn separately,
 * without the check for an existing screen.
 */
import { Briefcase, Calendar, House, ToggleRight } from 'lucide-react'
import { useChosenPathname } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { UserAvatar } from '../ui/look/UserAvatar.tsx'
import { useMobileNavigationVisibility } from '../ui/screens/mobileNavigationVisibility.tsx'
import { useRoutesMeta } from '../ui/screens/routesMeta.tsx'
import { useScreens } from '../ui/screens/screens.tsx'
import { sections } from '../ui/screens/sections.ts'
import css from './MobileNavigation.module.css'
import { MobileNavigationItem, type NavigationRoute } from './MobileNavigationItem.tsx'

const segments = Object.values(sections).map(({ segment }) => segment)

/** The items of the navigation bar. Those without an existing page are hidden. */
const items = [
  { title: 'NAVIGATION.HOME', paths: ['/home'], Icon: House },
  {
    title: 'NAVIGATION.FILES',
    paths: segments.map((segment) => `/${segment}`),
    Icon: Briefcase,
  },
  { title: 'NAVIGATION.CALENDAR', paths: ['/more/calendar'], Icon: Calendar },
  { title: 'NAVIGATION.MORE', paths: ['/more'], Icon: ToggleRight },
] satisfies (NavigationRoute & { Icon: unknown })[]

const profile: NavigationRoute = { title: 'NAVIGATION.PROFILE', paths: ['/more/profile'] }
/**
 * The profile path has to take part: without it, `/more/profile` would match only `/more` and mark
 * the wrong item.
 */
const allPaths = [...items, profile].flatMap(({ paths }) => paths)

/** The navigation bar at the bottom, on phones only. */
export function MobileNavigation() {
  const user = useUser()
  const { hasScreen } = useScreens()
  const { visible } = useMobileNavigationVisibility()
  const { latest, setRouteState } = useRoutesMeta()
  // On `/more/calendar` both `/more` and `/more/calendar` match below, and the longer one comes
  // first after sorting. With no match, as on `/search`, `current` is undefined.
  const chosenPathname = useChosenPathname()
  // The calendar is below "/more" too, so the longest path counts.
  const [current] = allPaths
    .filter((path) => `${chosenPathname}/`.startsWith(`${path}/`))
    .sort((one, other) => other.length - one.length)
  return (
    <nav className={`mui-fixed ${css.bar}`} hidden={!visible}>
      {items.map(({ title, paths, Icon }) => {
        const available = paths.filter(hasScreen)
        // The order is the preference: the current path, then the latest section, then the first
        // available path. Candidates that do not belong to this item are skipped, so on the
        // calendar page with `projects` as the latest section the files item leads to `/projects`.
        // If no path is available, `start` is undefined and the item is left out.
        const start = [current, `/${latest}`, ...available].find((path) => path && available.includes(path))
        return (
          start && (
            <MobileNavigationItem
              key={title}
              navigation={{ title, paths: [start, ...available] }}
              icon={<Icon size={24} />}
              current={current}
              // The search would lead back to the last opened file, so that the tap would do nothing.
              onTapAgain={() => {
                // `current` equals a section path only on pages of the files item. A second tap on
                // home or the calendar finds no section and leaves the route state alone.
                const section = segments.find((segment) => current === `/${segment}`)
                if (section) setRouteState(section)
              }}
            />
          )
        )
      })}
      <MobileNavigationItem
        navigation={profile}
        current={current}
        icon={<UserAvatar userId={user?.benutzerCode} size="m" />}
      />
    </nav>
  )
}
