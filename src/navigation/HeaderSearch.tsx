import { useActivePathname, useTenantNavigate } from '../core/tenant.tsx'
import { useSearchHistory } from '../data/searchHistory.ts'
import { useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { BaseActionButton } from '../ui/BaseActionButton.tsx'
import { GlobalSearchField } from '../ui/globalSearch/GlobalSearchField.tsx'
import { type SearchableEntity, searchableEntities } from '../ui/globalSearch/useGlobalSearch.ts'
import { AddIcon } from '../ui/icons.tsx'
import { useScreens } from '../ui/screens.tsx'
import { useOpenForm } from '../ui/useOpenForm.tsx'
import css from './HeaderSearch.module.css'

/** How many of each kind the search offers before anything is typed. */
const LAST_USED = 3

/** The search in the header, which begins with the kind of record that the page shows. */
export function HeaderSearch() {
  const { activePathname } = useActivePathname()
  const { lastSearchItems, saveSearchItem } = useSearchHistory()
  const hasRoom = useIsScreenFrom('xl')
  if (!hasRoom) return null
  return (
    <GlobalSearchField
      defaultEntity={searchableEntities.find((entity) => activePathname.startsWith(`/${entity}s`))}
      lastUsedItemsMap={{
        customer: lastSearchItems.customer?.slice(0, LAST_USED),
        supplier: lastSearchItems.supplier?.slice(0, LAST_USED),
      }}
      footerMap={{ customer: <CreateButton entity="customer" />, supplier: <CreateButton entity="supplier" /> }}
      onElementSelected={({ id, number, name }, entity) => saveSearchItem(entity, { id, number, name })}
    />
  )
}

/** For whoever has searched in vain. */
function CreateButton({ entity }: { entity: SearchableEntity }) {
  const t = useT()
  const openForm = useOpenForm()
  const navigate = useTenantNavigate()
  const { recordPath } = useScreens()
  const create = () =>
    openForm({
      entity,
      onSaved: ({ id }) => {
        const path = recordPath(entity, id as number)
        if (path) navigate(path)
      },
    })
  return (
    <div className={css.actions}>
      <BaseActionButton
        icon={<AddIcon size={20} />}
        title={t(entity === 'customer' ? 'CUSTOMER.ACTIONS.CREATE_NEW' : 'SUPPLIER.ACTIONS.CREATE_NEW')}
        onClick={create}
      />
    </div>
  )
}
