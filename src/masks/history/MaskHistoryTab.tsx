import { useMask } from '../mask.tsx'
import css from './EntityHistory.module.css'
import { EntityHistory } from './EntityHistory.tsx'

/** The history of the record in the surrounding form. */
export function MaskHistoryTab() {
  const { entity, id, objectType } = useMask()
  if (!entity || !id || !objectType) return null
  return (
    <div className={css.tab}>
      <EntityHistory subject={{ entity, objectType, id }} />
    </div>
  )
}
