import type { ReactNode } from 'react'
import { logoutAction, useDispatch } from '../core/actions.ts'
import { TenantLink } from '../core/tenant.tsx'
import { useT } from '../i18n/texts.ts'
import styles from './MainLayout.module.css'

export function MainLayout({ children }: { children: ReactNode }) {
  const t = useT()
  const dispatch = useDispatch()
  return (
    <>
      <header className={styles.header}>
        <TenantLink to="/customers">{t('COMMON.CUSTOMER', { count: 2 })}</TenantLink>
        <TenantLink to="/suppliers">{t('COMMON.SUPPLIER', { count: 2 })}</TenantLink>
        <button type="button" onClick={() => dispatch(logoutAction())}>
          {t('USER.SIGN_OUT')}
        </button>
      </header>
      <main className={styles.page}>{children}</main>
    </>
  )
}
