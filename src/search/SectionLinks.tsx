import { FolderKanban, Truck, Users } from 'lucide-react'
import { TenantLink, useActivePathname } from '../core/tenant.tsx'
import { entityName, useT } from '../i18n/texts.ts'
import { sectionEntities, sections } from '../ui/screens/sections.ts'
import css from './SearchPage.module.css'

const icons = { customer: Users, supplier: Truck, project: FolderKanban }

/** Links to customers, suppliers and projects, which share one item in the phone's navigation. */
export function SectionLinks() {
  const t = useT()
  const { activePathname } = useActivePathname()
  return (
    <nav className={css.sections} aria-label={t('NAVIGATION.FILES')}>
      {sectionEntities.map((entity) => {
        const Icon = icons[entity]
        const path = `/${sections[entity].segment}`
        return (
          <TenantLink key={entity} to={path} aria-current={activePathname.startsWith(path) ? 'page' : undefined}>
            <Icon size={20} aria-hidden />
            {entityName(entity, 2)}
          </TenantLink>
        )
      })}
    </nav>
  )
}
