import type { ReactNode } from 'react'
import { TenantLink, useActivePathname } from '../core/tenant.tsx'
import { type TextKey, useT } from '../i18n/texts.ts'
import css from './MobileNavigation.module.css'

export interface NavigationRoute {
  title: Extract<TextKey, `NAVIGATION.${string}`>
  /** The item links to the first path. */
  paths: string[]
}

/**
 * An item of the navigation bar. It is never highlighted if it stands for several sections, because the page itself
 * shows the current one.
 */
export function MobileNavigationItem({ navigation, icon }: { navigation: NavigationRoute; icon: ReactNode }) {
  const t = useT()
  const { activePathname } = useActivePathname()
  const { title, paths } = navigation
  const isCurrent = paths.length === 1 && paths[0] === activePathname
  return (
    <TenantLink
      to={paths[0]!}
      className={css.item}
      aria-current={isCurrent ? 'page' : undefined}
      onClick={(event) => event.currentTarget.scrollIntoView({ inline: 'nearest', behavior: 'smooth' })}
    >
      <span aria-hidden>{icon}</span>
      {t(`MOBILE.${title}`)}
    </TenantLink>
  )
}
