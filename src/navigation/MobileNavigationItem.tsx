import type { ReactNode } from 'react'
import { TenantLink } from '../core/tenant.tsx'
import { type TextKey, useT } from '../i18n/texts.ts'
import css from './MobileNavigation.module.css'

export interface NavigationRoute {
  title: Extract<TextKey, `NAVIGATION.${string}`>
  /** The item links to the first path. */
  paths: string[]
}

interface Props {
  navigation: NavigationRoute
  icon: ReactNode
  /** The path of the bar to which the page belongs. */
  current: string | undefined
}

/** An item of the navigation bar. */
export function MobileNavigationItem({ navigation, icon, current }: Props) {
  const t = useT()
  const { title, paths } = navigation
  return (
    <TenantLink
      to={paths[0]!}
      className={css.item}
      aria-current={current && paths.includes(current) ? 'page' : undefined}
      onClick={(event) => event.currentTarget.scrollIntoView({ inline: 'nearest', behavior: 'smooth' })}
    >
      <span aria-hidden>{icon}</span>
      {t(`MOBILE.${title}`)}
    </TenantLink>
  )
}
