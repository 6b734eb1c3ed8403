import { useMemo } from 'react'
import type { HomeWidget, HomeWidgetDefinition } from '../core/settings/catalogue.ts'
import { baseFilters } from '../data/baseFilters.ts'
import { TOP_LEVEL_DOCUMENTS_SELECTOR } from '../data/documentClasses.tsx'
import { translateFilters } from '../data/fieldPaths.ts'
import type { AnyRequest, DataFilter } from '../data/request.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { entityName, findText } from '../i18n/texts.ts'
import { useToday } from '../lib/useToday.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import type { FilterType } from '../tables/filters/filterTypes.ts'
import { filterConditions, filterKinds, restoreSavedValue, serializeFilter } from '../tables/filters/kinds.ts'
import { listLink } from '../tables/listSettings.ts'
import type { CardColumn } from '../widgets/CardWidget.tsx'
import { shapeOf } from '../widgets/shapeOf.ts'

/** The columns of a widget: a date, which also sorts the records, a text and a short name. */
type Columns = readonly [date: string, text: string, name: string]

const activity: Columns = ['date', 'title', 'user.shortName']
const document: Columns = ['date', 'note', 'user.shortName']
const columns: Partial<Record<EntityType, Columns>> = {
  ...each(documentKinds, document),
  appointment: ['startDate', 'title', 'user.shortName'],
  callMemo: activity,
  checkList: activity,
  contract: ['contractDate', 'note', 'user.shortName'],
  document,
  eMail: ['date', 'subject', 'user.shortName'],
  inboundInvoice: ['invoiceDate', 'note', 'user.shortName'],
  letter: document,
  note: activity,
  productionContract: ['creationDate', 'note', 'creator.shortName'],
  project: ['startDateInner', 'name', 'internalProjectManager.shortName'],
  salesOpportunities: ['dateCreated', 'name', 'user.shortName'],
  task: activity,
  ticket: ['followUpDate', 'title', 'editor1.shortName'],
  travelExpenses: document,
  travelReceipts: ['date', 'description', 'receiptKind.name'],
  visitationReport: ['creationDate', 'note', 'user.shortName'],
}

/** The kind of a list's rows, if it differs from the kind of its forms. */
const rowsOf: Partial<Record<EntityType, EntityType>> = { inboundInvoice: 'reViewModel' }

/** Entities without defined columns show the name of their records. */
function pathsOf(entity: EntityType): readonly string[] {
  const { fieldDefinitions } = entityDefinitions[entity]
  return (
    columns[entity] ??
    ['name', 'title', 'displayName', 'subject', 'note'].filter((name) => name in fieldDefinitions).slice(0, 1)
  )
}

export const cardColumnsOf = (entity: EntityType) =>
  pathsOf(entity).map((field, index, { length }): CardColumn => {
    if (length === 1 || index === 1) return { field, primary: true }
    return index ? { field, isUpperCase: true } : { field, type: 'date' }
  })

/** The entity of a list widget; undefined for other widgets and for lists that no longer exist. */
export const entityOf = ({ type, definition }: HomeWidget) =>
  type === 'entityWidget' && definition?.entity && Object.hasOwn(entityDefinitions, definition.entity)
    ? definition.entity
    : undefined

/** The user's title, or the name of the entity. */
export const titleOf = ({ title, definition }: Pick<HomeWidget, 'title' | 'definition'>) =>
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
  value: { value?: unknown; filterType: FilterType; readOnly?: boolean }
}

/** Restores the filters from JSON, where dates are texts. Skips unreadable ones. */
const filtersOf = ({ filters }: HomeWidgetDefinition) =>
  (Array.isArray(filters) ? (filters as StoredFilter[]) : []).flatMap(({ id, field = id, value }) => {
    const isKnown = value?.filterType in filterKinds
    const restored = isKnown ? restoreSavedValue(value.value, value.filterType) : undefined
    return restored === undefined ? [] : [{ id, field, value: { ...value, value: restored } }]
  })

function presetsOf({ presetFields }: HomeWidgetDefinition): Record<string, unknown> {
  try {
    return JSON.parse(presetFields ?? '') ?? {}
  } catch {
    return {}
  }
}

/** The request of a widget or of a line in a group. Throws if a condition cannot be sent. */
export function requestOf(entity: EntityType, definition: HomeWidgetDefinition): AnyRequest {
  const rows = rowsOf[entity] ?? entity
  const presets = Object.entries(presetsOf(definition)).map(([field, value]) => ({ [field]: { $eq: value } }))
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
    data: shapeOf(pathsOf(entity)),
    filter,
    sort: columns[entity] && [{ field: columns[entity][0], direction: 'DESCENDING' }],
  }
}

/** A link to the list with the same filters. */
export function linkOf(entity: EntityType, definition: HomeWidgetDefinition) {
  const { infoWindowName } = presetsOf(definition)
  return listLink(entity, {
    variant: entity === 'document' && infoWindowName ? String(infoWindowName) : undefined,
    title: definition.customizedTitle ?? undefined,
    filter: filtersOf(definition).map(({ id, value }) => ({ id, ...serializeFilter(value) })),
  })
}

/** The first records of a widget and their total number. */
export function useWidgetRecords(entity: EntityType, definition: HomeWidgetDefinition, size: number) {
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
  const { data, total, failed } = useDataProvider(request ?? { untyped: true, entity, data: {} }, !request, size)
  return { data, total, failed: failed || !request }
}

import { each } from '../lib/each.ts'
import { documentKinds } from '../model/documentKinds.ts'
