import { BaseActionButton } from '../ui/buttons/BaseActionButton.tsx'
import type { SearchableEntity } from '../ui/globalSearch/useGlobalSearch.ts'
import { useSearchActions } from '../ui/globalSearch/useSearchActions.tsx'
import css from './SearchActions.module.css'

/** Actions below the results of a search, for example to create the missing record. */
export function SearchActions({ entity }: { entity: SearchableEntity }) {
  return (
    <div className={css.actions}>
      {useSearchActions(entity).actions.map((action) => (
        <BaseActionButton key={action.title} {...action} />
      ))}
    </div>
  )
}
