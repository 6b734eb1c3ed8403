import { LogOut } from 'lucide-react'
import type { ReactNode } from 'react'
import { logoutAction, useDispatch } from '../core/actions.ts'
import { TenantLink, useActivePathname } from '../core/tenant.tsx'
import { useSearchHistory } from '../data/searchHistory.ts'
import { useT } from '../i18n/texts.ts'
import { GlobalSearchField } from '../ui/globalSearch/GlobalSearchField.tsx'
import { searchableEntities } from '../ui/globalSearch/useGlobalSearch.ts'
import { IconButtonWithTooltip } from '../ui/IconButtonWithTooltip.tsx'
import css from './MainLayout.module.css'

/** The bar above every page. */
export function MainLayout({ children }: { children: ReactNode }) {
  const t = useT()
  const dispatch = useDispatch()
  return (
    <>
      <header className={css.header}>
        <img className={css.logo} src="/assets/icons/Bubble_4.svg" alt="tarnwell logo" />
        <nav className={css.nav}>
          <PageLink to="/customers">{t('COMMON.CUSTOMER', { count: 2 })}</PageLink>
          <PageLink to="/suppliers">{t('COMMON.SUPPLIER', { count: 2 })}</PageLink>
        </nav>
        <HeaderSearch />
        <IconButtonWithTooltip
          className={css.signOut}
          icon={<LogOut size={20} />}
          tooltip={t('USER.SIGN_OUT')}
          aria-label={t('USER.SIGN_OUT')}
          onClick={() => dispatch(logoutAction())}
        />
      </header>
      <div className={css.page}>{children}</div>
    </>
  )
}

/** How many of each kind the search offers before anything is typed. */
const LAST_USED = 3

function HeaderSearch() {
  const { activePathname } = useActivePathname()
  const { lastSearchItems, saveSearchItem } = useSearchHistory()
  const entity = searchableEntities.find((entity) => activePathname.startsWith(`/${entity}s`))
  return (
    <div className={css.search}>
      <GlobalSearchField
        defaultEntity={entity}
        lastUsedItemsMap={{
          customer: lastSearchItems.customer?.slice(0, LAST_USED),
          supplier: lastSearchItems.supplier?.slice(0, LAST_USED),
        }}
        onElementSelected={({ id, number, name }, entity) => saveSearchItem(entity, { id, number, name })}
      />
    </div>
  )
}

function PageLink({ to, children }: { to: string; children: ReactNode }) {
  const { activePathname } = useActivePathname()
  const isCurrent = activePathname === to || activePathname.startsWith(`${to}/`)
  return (
    <TenantLink to={to} aria-current={isCurrent ? 'page' : undefined}>
      {children}
    </TenantLink>
  )
}
