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

/** A date, by which the latest come first, a text and a short name. */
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

/** The rows of a list, where they are records of another kind than its forms. */
const rowsOf: Partial<Record<EntityType, EntityType>> = { inboundInvoice: 'reViewModel' }

/** Lists that have no such columns show what their records are called. */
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

/** Undefined for widgets that show no list, or one that there is no more. */
export const entityOf = ({ type, definition }: HomeWidget) =>
  type === 'entityWidget' && definition?.entity && Object.hasOwn(entityDefinitions, definition.entity)
    ? definition.entity
    : undefined

/** What somebody has called it, else what its records are. */
export const homeWidgetTitle = ({ title, definition }: Pick<HomeWidget, 'title' | 'definition'>) =>
  (title && (findText(title) ?? title)) || (definition?.entity ? entityName(definition.entity, 2) : '')

/** As their lists do it: documents below another one belong to it. */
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

/** Came through JSON, where dates are texts. What cannot be read any more is no filter. */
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

/** What a widget shows, and what a line of a group counts. Throws where a condition cannot be sent. */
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

/** Where all of them stand, found by the same filters. */
export function linkOf(entity: EntityType, definition: HomeWidgetDefinition) {
  const { infoWindowName } = presetsOf(definition)
  return listLink(entity, {
    variant: entity === 'document' && infoWindowName ? String(infoWindowName) : undefined,
    title: definition.customizedTitle ?? undefined,
    filter: filtersOf(definition).map(({ id, value }) => ({ id, ...serializeFilter(value) })),
  })
}

/** The first records of a widget, and how many there are. */
export function useWidgetRecords(entity: EntityType, definition: HomeWidgetDefinition, size: number) {
  const today = useToday()
  const request = useMemo(() => {
    try {
      return requestOf(entity, definition)
    } catch (error) {
      // Without the condition it would show too much.
      console.warn('A widget has a filter that cannot be sent.', error)
      return undefined
    }
    // oxlint-disable-next-line react/exhaustive-deps -- a filter by "today" means another day after midnight
  }, [entity, definition, today])
  const { data, total, failed } = useDataProvider(request ?? { untyped: true, entity, data: {} }, !request, size)
  return { data, total, failed: failed || !request }
}

import { each } from '../lib/each.ts'
import { documentKinds } from '../model/documentKinds.ts'
