import type { FileWidget, FileWidgetGroup, StoredLayout } from '../core/storedLayouts.ts'
import { type DataFilter, translateFilters } from '../data/request.ts'
import { invariant } from '../lib/invariant.ts'
import { valueAt } from '../lib/paths.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import { EntityByTypeName } from '../model/objectTypes.ts'
import { isFiledBelow } from '../tables/ownerSettings.ts'

/** A widget on the page of a customer, supplier or project, as configured by the company. */
export interface WidgetDefinition {
  id: string
  /** A text or a text key. */
  title: string
  entity: EntityType
  /** The document class; an empty text for documents without one. */
  documentClass?: string
  filters: DataFilter
  sortField?: string
  columns: readonly WidgetColumn[]
  rowRules: readonly RowRule[]
}

export interface WidgetColumn {
  accessor: string
  primary?: boolean
  type?: string
  align?: 'left' | 'center' | 'right'
  modifiers?: readonly string[]
}

interface RowRule {
  condition: RowCondition
  styles: readonly string[]
}
type RowCondition = Record<string, Record<string, unknown>>

export interface ShownWidgetGroup extends Pick<FileWidgetGroup, 'id' | 'name' | 'collapsed' | 'i18nKey'> {
  widgets: WidgetDefinition[]
}

/** Converts a stored layout to widgets. Skips and reports everything unknown. */
export const widgetGroupsOf = (layout: StoredLayout, documentClasses: readonly string[]) =>
  layout.definition
    .map(
      (group): ShownWidgetGroup => ({
        ...group,
        widgets: group.widgets.flatMap((widget) => byDocumentClass(readWidget(widget, layout), documentClasses)),
      }),
    )
    .filter(({ widgets }) => widgets.length > 0)

interface WidgetEntity {
  entityTypeName: string
  filters?: DataFilter
  sortField?: string
  ui?: { columns?: WidgetColumn[]; rowModifiers?: { type: string; rules?: RowRule[] }[] }
}

function readWidget({ id, title, type, config }: FileWidget, layout: StoredLayout): WidgetDefinition | undefined {
  const [configured, ...others] = (config?.entities ?? []) as WidgetEntity[]
  const entity = configured && EntityByTypeName[configured.entityTypeName]
  if (type !== 'EntityList' || !entity || others.length) return undefined
  const { sortField, ui = {} } = configured
  const filters = configured.filters ?? []
  const isUnderstood = (part: unknown, check: () => void) => {
    try {
      check()
      return true
    } catch (error) {
      console.error(
        [(error as Error).message, `Layout: ${layout.name}`, `Widget: ${title}`, JSON.stringify(part)].join('\n'),
      )
      return false
    }
  }
  const owner = (['customer', 'supplier', 'project'] as const).find((type) => ownerTypes[type] === layout.layoutType)
  const ofOwner = owner ? recordsOf({ type: owner, id: 0 }, entity) : []
  // Without one of its conditions, the widget would show too many records.
  if (!isUnderstood(filters, () => translateFilters([...filters, ...ofOwner], entity))) return undefined
  const rules = (ui.rowModifiers ?? []).flatMap(({ type, rules }) => (type === 'StyleModifier' && rules) || [])
  const rowRules = rules.filter(({ condition }) =>
    isUnderstood(condition, () => validateRowModifierCondition(condition)),
  )
  return { id, title, entity, filters, sortField, columns: ui.columns ?? [], rowRules }
}

/** Replaces a widget for documents with one for those without a class and one for each class. */
function byDocumentClass(widget: WidgetDefinition | undefined, classes: readonly string[]): WidgetDefinition[] {
  if (widget?.entity !== 'document') return widget ? [widget] : []
  const others = widget.filters.filter((item) => !('infoWindowName' in item))
  return ['', ...classes].map((name) => ({
    ...widget,
    ...(name && { id: `${widget.id}:${name}`, title: name }),
    documentClass: name,
    filters: [...others, { infoWindowName: { $eq: name } }],
  }))
}

const operators: Record<string, (value: unknown, wanted: unknown) => boolean> = {
  $eq: (value, wanted) => value === wanted,
  $ne: (value, wanted) => value !== wanted,
  $in: (value, wanted) => (wanted as unknown[]).includes(value),
  $nin: (value, wanted) => !(wanted as unknown[]).includes(value),
}

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** Checks a condition that a company has written: { amount: { $ne: 0 } }. */
function validateRowModifierCondition(condition: unknown): asserts condition is RowCondition {
  const check: (holds: unknown, ...lines: string[]) => asserts holds = (holds, ...lines) =>
    invariant(holds, ['Invalid RowModifierCondition', ...lines].join('\n'))
  check(isRecord(condition), 'The condition must be an object.')
  check(
    !Object.keys(condition).some((key) => key in operators),
    'Reserved operators can not appear at the top level of the condition object.',
    'Example of a valid condition: { amount: { $ne: 0 } }',
    `Received: ${JSON.stringify(condition)}`,
  )
  for (const rule of Object.values(condition)) {
    check(isRecord(rule), `Received: ${JSON.stringify(condition)}`)
    const [operator = '', ...others] = Object.keys(rule)
    check(
      operator && !others.length,
      'Each rule must contain exactly one operator.',
      `Received: ${JSON.stringify(rule)}`,
    )
    check(
      operator in operators,
      `Unknown operator: ${operator}.`,
      `Supported operators: ${Object.keys(operators).join(', ')}.`,
    )
  }
}

/** Whether a record matches a condition. A missing field never matches; null is compared like any other value. */
export const matchesRowCondition = (condition: RowCondition, record: object) =>
  Object.entries(condition).every(([path, rule]) => {
    const value = valueAt(record, path)
    const [[operator, wanted]] = Object.entries(rule) as [[string, unknown]]
    return value !== undefined && operators[operator]!(value, wanted)
  })

/** How the row rules format a record. */
export function rowStateOf({ rowRules }: WidgetDefinition, record: object) {
  const styles = rowRules.flatMap(({ condition, styles }) => (matchesRowCondition(condition, record) ? styles : []))
  return styles.includes('done') ? 'done' : styles.includes('inactive') ? 'inactive' : undefined
}

export interface FileOwner {
  type: 'customer' | 'supplier' | 'project'
  id: number
  /** Limits the records to those of one contact. */
  contactId?: number
}

/** The server's names for the owner of a record or layout. */
export const ownerTypes = { customer: 'KUNDE', supplier: 'LIEFERANT', project: 'PROJEKT' } as const

/** Selects the records of a customer or supplier, or of a project and its sub-projects. */
export function recordsOf({ type, id, contactId }: FileOwner, entity: EntityType): DataFilter {
  const has = (field: string) => field in entityDefinitions[entity].fieldDefinitions
  const is = (field: string, value: unknown) => ({ [field]: { $eq: value } })
  if (type === 'project' && entity === 'project') return [is('parentProjectId', String(id))]
  if (type === 'project')
    return [
      {
        $or: [
          is('projectId', String(id)),
          ...(isFiledBelow(entity) ? [is('project.parentProject.id', String(id))] : []),
        ],
      },
    ]
  if (entity === 'project')
    return [is(`${type}Id`, String(id)), ...(contactId ? [is(`${type}ContactId`, String(contactId))] : [])]
  return [
    is('businessPartnerId', String(id)),
    // Customers and suppliers can have the same id.
    ...(has('businessPartnerType') ? [is('businessPartnerType', ownerTypes[type])] : []),
    ...(contactId && has('contactId') ? [is('contactId', String(contactId))] : []),
  ]
}
