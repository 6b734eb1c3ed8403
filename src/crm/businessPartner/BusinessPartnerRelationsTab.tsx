import { EntityNeedsSaveHint } from '../../masks/frame/EntityNeedsSaveHint.tsx'
import { useMask } from '../../masks/mask.tsx'
import css from './BusinessPartnerRelationsTab.module.css'
import { RelationsTable } from './RelationsTable.tsx'

/** The relations of a customer or supplier. They are saved at once, not with the form. */
export function BusinessPartnerRelationsTab() {
  if (useMask().isCreateMode) return <EntityNeedsSaveHint />
  return (
    <div className={css.tab}>
      <div className={css.card}>
        <RelationsTable />
      </div>
    </div>
  )
}
