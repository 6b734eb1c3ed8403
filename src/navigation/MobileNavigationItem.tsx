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
  /** Called when the user taps the item of the page that they are on. */
  onTapAgain?: () => void
}

/** An item of the navigation bar. */
export function MobileNavigationItem({ navigation, icon, current, onTapAgain }: Props) {
  const t = useT()
  const { title, paths } = navigation
  return (
    <TenantLink
      to={paths[0]!}
      className={css.item}
      aria-current={current && paths.includes(current) ? 'page' : undefined}
      onClick={(event) => {
        event.currentTarget.scrollIntoView({ inline: 'nearest', behavior: 'smooth' })
        if (current === paths[0]) onTapAgain?.()
      }}
    >
      <span aria-hidden>{icon}</span>
      {t(`MOBILE.${title}`)}
    </TenantLink>
  )
}
