import { useMemo } from 'react'
import type { HomeWidget, HomeWidgetDefinition } from '../core/settings/catalogue.ts'
import { baseFilters } from '../data/baseFilters.ts'
import { TOP_LEVEL_DOCUMENTS_SELECTOR } from '../data/documentClasses.tsx'
import { type AnyRequest, type DataFilter, translateFilters } from '../data/request.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { entityName, findText } from '../i18n/texts.ts'
import { useToday } from '../lib/useToday.ts'
import type { EntityType } from '../model/index.ts'
import { isRecordKind, type KindDescription, type RecordKind, recordKinds } from '../model/kinds.ts'
import { filterConditions, restoreFilter, serializeFilter } from '../tables/filters/filterKinds.ts'
import { FilterType } from '../tables/filters/filterTypes.ts'
import { listLink, UNREADABLE } from '../tables/listSettings.ts'
import type { CardColumn } from '../widgets/CardWidget.tsx'
import { shapeOf } from '../widgets/shapeOf.ts'

/** Exceptions from the standard card, which shows the date, the text and the user of a record. */
const otherColumns: Partial<Record<RecordKind, Columns>> = {
  // These lists are not limited to a period. They show the newest records first.
  productionContract: ['creationDate', 'note', 'creator.shortName'],
  project: ['startDateInner', 'name', 'internalProjectManager.shortName'],
  salesOpportunities: ['dateCreated', 'name', 'user.shortName'],
  travelReceipts: ['date', 'description', 'receiptKind.name'],
  // Sorted by another date, because reports are often written long after the visit.
  visitationReport: ['creationDate', 'note', 'user.shortName'],
}
/** The date for sorting the newest first, a text and a short name. */
type Columns = readonly [date: string, text: string, name: string]

/** Records without a date or a user only show their text. */
function pathsOf(entity: RecordKind): Columns | readonly [text: string] {
  const { date, text, user, listedAs }: KindDescription = recordKinds[entity]
  const usual = date && user ? ([listedAs?.date ?? date, text, `${user}.shortName`] as const) : ([text] as const)
  return otherColumns[entity] ?? usual
}

export const cardColumnsOf = (entity: RecordKind) =>
  pathsOf(entity).map((field, index, { length }): CardColumn => {
    if (length === 1 || index === 1) return { field, primary: true }
    return index ? { field, isUpperCase: true } : { field, type: 'date' }
  })

/** The entity of a list widget; undefined for other widgets and for lists that no longer exist. */
export const entityOf = ({ type, definition }: HomeWidget) =>
  type === 'entityWidget' && definition?.entity && isRecordKind(definition.entity) ? definition.entity : undefined

/** The user's title, or the name of the entity. */
export const homeWidgetTitle = ({ title, definition }: Pick<HomeWidget, 'title' | 'definition'>) =>
  (title && (findText(title) ?? title)) || (definition?.entity ? entityName(definition.entity, 2) : '')

/** Filters that always apply, as in the lists themselves: documents below another document are excluded. */
export const alwaysFiltered: Partial<Record<EntityType, DataFilter>> = {
  ...baseFilters,
  document: TOP_LEVEL_DOCUMENTS_SELECTOR,
}
const withoutPresets: Partial<Record<EntityType, DataFilter>> = { document: [{ infoWindowName: { $eq: '' } }] }

type StoredFilter = {
  id: string
  field?: string
  value?: { value?: unknown; filterType: FilterType; readOnly?: boolean }
}

/** Restores the filters from JSON, where dates are texts. Unreadable ones stay, so that the request and the list fail. */
function filtersOf(definition: HomeWidgetDefinition) {
  const { filters, presetFields } = definition
  const restored = (Array.isArray(filters) ? (filters as StoredFilter[]) : []).flatMap(({ id, field = id, value }) => {
    const filter = restoreFilter(value ?? {}, value?.filterType)
    return filter ? [{ id, field, value: filter }] : []
  })
  const unreadable = { value: presetFields, filterType: FilterType.Unknown }
  return presetsOf(definition) ? restored : [...restored, { id: UNREADABLE, field: UNREADABLE, value: unreadable }]
}

/** The fixed values of the records; undefined if they cannot be read. */
function presetsOf({ presetFields }: HomeWidgetDefinition): Record<string, unknown> | undefined {
  try {
    return JSON.parse(presetFields || '{}') ?? {}
  } catch {
    return undefined
  }
}

/** The request of a widget or of a line in a group. Throws if a condition cannot be sent. */
export function requestOf(entity: RecordKind, definition: HomeWidgetDefinition): AnyRequest {
  const { listedAs }: KindDescription = recordKinds[entity]
  const rows = listedAs?.entity ?? entity
  const paths = pathsOf(entity)
  const presets = Object.entries(presetsOf(definition) ?? {}).map(([field, value]) => ({ [field]: { $eq: value } }))
  const filter = [
    ...filtersOf(definition).flatMap(({ field, value }) => filterConditions(field, value, rows)),
    ...(alwaysFiltered[entity] ?? []),
    ...(presets.length ? presets : (withoutPresets[entity] ?? [])),
  ]
  translateFilters(filter, rows)
  return {
    untyped: true,
    live: true,
    batch: 'widgets of the home page',
    entity: rows,
    operationName: 'GetWidget',
    data: shapeOf(paths),
    filter,
    sort: paths.length > 1 ? [{ field: paths[0], direction: 'DESCENDING' }] : undefined,
  }
}

/** A link to the list with the same filters. */
export function linkOf(entity: RecordKind, definition: HomeWidgetDefinition) {
  const { infoWindowName } = presetsOf(definition) ?? {}
  return listLink(entity, {
    variant: entity === 'document' && infoWindowName ? String(infoWindowName) : undefined,
    title: definition.customizedTitle ?? undefined,
    filter: filtersOf(definition).map(({ id, value }) => ({ id, ...serializeFilter(value) })),
  })
}

/** The first records of a widget and their total number. */
export function useWidgetRecords(entity: RecordKind, definition: HomeWidgetDefinition, size: number) {
  const today = useToday()
  const request = useMemo(() => {
    try {
      return requestOf(entity, definition)
    } catch (error) {
      // Without the condition the widget would show too many records.
      console.warn('A widget has a filter that cannot be sent.', error)
      return undefined
    }
    // oxlint-disable-next-line react/exhaustive-deps -- at midnight, a filter for "today" changes its date
  }, [entity, definition, today])
  const { data, total, failed, pending, refetch } = useDataProvider(
    { ...(request ?? { untyped: true, entity, data: {} }), skip: !request },
    size,
  )
  return { data, total, pending, failed: failed || !request, refetch: request && refetch }
}
