import { EntityNeedsSaveHint } from '../../masks/frame/EntityNeedsSaveHint.tsx'
import { useMask } from '../../masks/mask.tsx'
import css from './BusinessPartnerContactsTab.module.css'
import { ContactsTable } from './ContactsTable.tsx'

export function BusinessPartnerContactsTab() {
  if (useMask().isCreateMode) return <EntityNeedsSaveHint />
  return (
    <div className={css.tab}>
      <ContactsTable />
    </div>
  )
}
