import { useTenantNavigate } from '../core/tenant.tsx'
import { entityName } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { useTable } from '../tables/grid/stateBag.tsx'
import { filterPathOf } from '../tables/schema.ts'
import { newWidgetId, useHomeWidgets, withHomeWidget } from '../widgets/homeWidgets.ts'
import { useTablePrefilter } from './prefilter.tsx'

/** Puts the list on the home page, as it is filtered now, and goes there. */
export function useCreateWidget(entity: EntityType) {
  const table = useTable()
  const { prefilter } = useTablePrefilter()
  const navigate = useTenantNavigate()
  const { change } = useHomeWidgets()
  return () => {
    const query = new URLSearchParams(location.search)
    const customizedTitle = query.get('customizedTitle')
    const filters = table.state.filters.map(({ id, value }) => {
      const field = filterPathOf(table.listColumns.find((column) => column.id === id) ?? { id })
      return { id, value, ...(field !== id && { field }) }
    })
    const title = customizedTitle ?? entityName(entity, 2)
    const definition = {
      entity,
      filters,
      presetFields: query.get('presetFields') ?? presetsOf(prefilter),
      customizedTitle,
    }
    const id = newWidgetId()
    change(withHomeWidget({ id, type: 'entityWidget', title, definition }))
    navigate('/home', { state: { widget: id } })
  }
}

/** What all records of the list have in common: the class of documents. */
function presetsOf(prefilter: ReturnType<typeof useTablePrefilter>['prefilter']) {
  const fixed = (prefilter ?? []).flatMap((item) =>
    Object.entries(item).flatMap(([field, { $eq }]) => ($eq ? [[field, $eq]] : [])),
  )
  return fixed.length ? JSON.stringify(Object.fromEntries(fixed)) : null
}
