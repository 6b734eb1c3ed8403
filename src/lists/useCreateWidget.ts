import { useTenantNavigate } from '../core/tenant.tsx'
import type { DataFilter } from '../data/request.ts'
import { entityName } from '../i18n/texts.ts'
import { filterPathOf } from '../tables/columns.ts'
import type { TableInstance } from '../tables/grid/types.ts'
import { newWidgetId, useHomeWidgets, withHomeWidget } from '../widgets/homeWidgets.ts'

/** Adds the list with its current filters to the home page, and opens the home page. */
export function useCreateWidget(table: TableInstance, prefilter: DataFilter | null) {
  const entity = table.entity!
  const navigate = useTenantNavigate()
  const { change } = useHomeWidgets()
  return () => {
    const query = new URLSearchParams(location.search)
    const customizedTitle = query.get('customizedTitle')
    const filters = table.state.filters.map(({ id, value }) => {
      const field = filterPathOf(table.listColumns.find((column) => column.id === id) ?? { id })
      return { id, value, ...(field !== id && { field }) }
    })
    const presets = presetsOf(prefilter)
    const title = customizedTitle ?? (presets?.infoWindowName as string) ?? entityName(entity, 2)
    const presetFields = query.get('presetFields') ?? (presets && JSON.stringify(presets))
    const definition = { entity, filters, presetFields, customizedTitle }
    const id = newWidgetId()
    change(withHomeWidget({ id, type: 'entityWidget', title, definition }))
    navigate('/home', { state: { widget: id } })
  }
}

/** The fields that all records of the list share, for example the document class. */
function presetsOf(prefilter: DataFilter | null) {
  const fixed = (prefilter ?? []).flatMap((item) =>
    Object.entries(item).flatMap(([field, { $eq }]) => ($eq ? [[field, $eq]] : [])),
  )
  return fixed.length ? (Object.fromEntries(fixed) as Record<string, unknown>) : null
}
