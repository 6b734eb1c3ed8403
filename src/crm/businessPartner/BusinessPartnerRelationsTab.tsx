import { EntityNeedsSaveHint } from '../../masks/frame/EntityNeedsSaveHint.tsx'
import { useMask } from '../../masks/mask.tsx'
import { TableStateBagProvider } from '../../tables/grid/stateBag.tsx'
import { TableEntityContext } from '../../tables/view/contexts.tsx'
import css from './BusinessPartnerRelationsTab.module.css'
import { RelationsTable } from './RelationsTable.tsx'

/** The relations of a customer or supplier. They are saved at once, not with the form. */
export function BusinessPartnerRelationsTab() {
  if (useMask().isCreateMode) return <EntityNeedsSaveHint />
  return (
    <TableEntityContext value={addressConnections}>
      <TableStateBagProvider>
        <div className={css.tab}>
          <div className={css.card}>
            <RelationsTable />
          </div>
        </div>
      </TableStateBagProvider>
    </TableEntityContext>
  )
}

const addressConnections = { entityType: 'addressConnection' } as const
