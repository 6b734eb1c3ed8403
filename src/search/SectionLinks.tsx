import { FolderKanban, Truck, Users } from 'lucide-react'
import { TenantLink, useActivePathname } from '../core/tenant.tsx'
import { entityName, useT } from '../i18n/texts.ts'
import css from './SearchPage.module.css'

const sections = [
  { entity: 'customer', Icon: Users },
  { entity: 'supplier', Icon: Truck },
  { entity: 'project', Icon: FolderKanban },
]

/** The phone's bar has one item for all three of them. */
export function SectionLinks() {
  const t = useT()
  const { activePathname } = useActivePathname()
  return (
    <nav className={css.sections} aria-label={t('NAVIGATION.FILES')}>
      {sections.map(({ entity, Icon }) => (
        <TenantLink
          key={entity}
          to={`/${entity}s`}
          aria-current={activePathname.startsWith(`/${entity}s`) ? 'page' : undefined}
        >
          <Icon size={20} aria-hidden />
          {entityName(entity, 2)}
        </TenantLink>
      ))}
    </nav>
  )
}
