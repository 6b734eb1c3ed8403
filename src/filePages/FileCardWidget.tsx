/*
 * Builds one card of a file page from a widget definition. The definition and the open file become
 * a query, whose records go into a CardWidget inside the wrapper for dragging, while the same
 * definition also yields the columns and the links. A click selects a record in the shared file
 * context, and a double click opens it. The query has to name each field that the columns, the row
 * rules and the dragging read, so a field used in a new place must also be added to the paths in
 * requestOf.
 */
import { ArrowDownLeft, ArrowUpRight, FilePen } from 'lucide-react'
import { useMemo } from 'react'
import { baseFilters } from '../data/baseFilters.ts'
import { DOCUMENT_PARENT_FIELD, TOP_LEVEL_DOCUMENTS_SELECTOR } from '../data/documentClasses.tsx'
import { useInaccessibleFields } from '../data/inaccessibleFields.ts'
import { usePermissions } from '../data/permissions.ts'
import type { DataFilterItem, FilterCondition } from '../data/request.ts'
import { useDataProvider } from '../data/useDataProvider.ts'
import { findText, useT } from '../i18n/texts.ts'
import { useIsScreenFrom } from '../lib/dom.ts'
import { type EntityType, entityDefinitions } from '../model/index.ts'
import { descriptionOf } from '../model/kinds.ts'
import { listLink, segmentOf } from '../tables/listSettings.ts'
import { settingsOfOwner } from '../tables/ownerSettings.ts'
import { type CardColumn, type CardRecord, CardWidget } from '../widgets/CardWidget.tsx'
import { shapeOf } from '../widgets/shapeOf.ts'
import { ConversionByDragging } from './ConversionByDragging.tsx'
import { type ShownFile, useFilePage } from './filePageContext.ts'
import { recordsOf, rowStateOf, type WidgetColumn, type WidgetDefinition } from './layoutWidgets.ts'
import { useOpenRecord } from './useOpenRecord.ts'

interface Props {
  definition: WidgetDefinition
  /** The number of records that fit. */
  maxRows: number
  /** Widgets with the same text are requested in one batch. */
  batch: string
  collapsed?: boolean
  onCollapsedChange?: (collapsed: boolean) => void
}

/** The latest records of one kind that belong to the customer, supplier or project. */
export function FileCardWidget({ definition, maxRows, batch, collapsed, onCollapsedChange }: Props) {
  const file = useFilePage()
  const { entity } = definition
  // Below the md width, 1 is passed in place of maxRows, while the card itself still gets maxRows.
  const { data, total, failed, pending, refetch } = useDataProvider(
    { untyped: true, live: true, batch, entity, operationName: 'GetWidget', ...requestOf(definition, file) },
    useIsScreenFrom('md') ? maxRows : 1,
  )
  // The data can contain null entries, which the card and the search for the pressed record could
  // not read. The memo keeps the same array until the data changes.
  const records = useMemo(() => data.filter((record) => record !== null) as CardRecord[], [data])
  const { canAdd } = usePermissions().untypedPermissions(entity)
  const { newHref, listHref, getItemHref } = useWidgetLinks(definition)
  // The selection is shared by the cards of the page, so the card compares the kind as well as the
  // id. Otherwise choosing offer 5 would also mark order 5.
  const { item, choose } = file
  const { open } = useOpenRecord()
  const columns = useWidgetColumns(definition)
  return (
    <ConversionByDragging entity={entity} records={records}>
      {(overlay) => (
        <CardWidget
          title={fileWidgetTitle(definition)}
          entity={entity}
          columns={columns}
          items={records}
          maxRows={maxRows}
          totalCount={total}
          pending={pending}
          failed={failed}
          onTryAgain={refetch}
          listHref={listHref}
          newHref={canAdd() ? newHref : undefined}
          getItemHref={getItemHref}
          isSelected={({ id }) => item?.entity === entity && item.id === id}
          onItemClick={({ id }) => choose({ entity, id })}
          onItemDoubleClick={(record) => open(entity, getItemHref(record))}
          rowState={(record) => rowStateOf(definition, record)}
          collapsed={collapsed}
          onCollapsedChange={onCollapsedChange}
          overlay={overlay}
        />
      )}
    </ConversionByDragging>
  )
}

/**
 * A title for which no text is found is shown as it stands.
 */
export const fileWidgetTitle = ({ title }: Pick<WidgetDefinition, 'title'>) => findText(title, { count: 2 }) ?? title

/**
 * Turns a definition into the fields, the filters and the order of the query. A column "value" of
 * a kind with a currency asks for "value" and "currency.name", and the keys of the row rules'
 * conditions are added even if no column shows them.
 */
function requestOf({ entity, columns, rowRules, filters, sortField }: WidgetDefinition, file: ShownFile) {
  const { number, convertsTo } = descriptionOf(entity) ?? {}
  const paths = [
    ...columns.flatMap(({ accessor }) => [accessor, currencyOf(entity, accessor)].filter((path) => path !== undefined)),
    ...rowRules.flatMap((rule) => Object.keys(rule.condition)),
    // The number is shown while a document is dragged to another card.
    ...(number ? [number] : []),
    // Invoices are never closed.
    ...(convertsTo?.length && 'isClosed' in entityDefinitions[entity].fieldDefinitions ? ['isClosed'] : []),
  ]
  // Conditions for the top level are taken out here. For documents the shared selector replaces
  // them below; for other kinds they are dropped.
  const own = filters.filter((item) => !isTopLevel(item))
  // A remaining condition on the parent asks for the attachments of a certain document. With a
  // parent equal to 5 the selector is therefore left out, since a document cannot have parent 5
  // and be at the top level. With a parent equal to 0 the condition was removed above, and the
  // selector is added.
  const hidesAttachments = entity === 'document' && !own.some((item) => DOCUMENT_PARENT_FIELD in item)
  return {
    data: shapeOf(paths),
    filter: [
      ...own,
      ...recordsOf(file, entity),
      ...(baseFilters[entity] ?? []),
      ...(hidesAttachments ? TOP_LEVEL_DOCUMENTS_SELECTOR : []),
    ],
    sort: sortField ? [{ field: sortField, direction: 'DESCENDING' as const }] : [],
  }
}

/** The path of the currency of a record's value; undefined for other fields. */
const currencyOf = (entity: EntityType, field: string) =>
  ['value', 'grossValue'].includes(field) && 'currency' in entityDefinitions[entity].fieldDefinitions
    ? 'currency.name'
    : undefined

/**
 * The keys are the kinds as they are after the ending "_HTML" has been removed.
 */
const mailKinds = {
  AUSGEHEND: ArrowUpRight,
  EINGEHEND: ArrowDownLeft,
  ENTWURF: FilePen,
} as const

/**
 * The keys are values of a column's type; a type without an entry gets no renderer. The cell for
 * credits shows "G" for negative values only, so zero, null and text that is no number leave it
 * empty.
 */
const cells: Record<string, CardColumn['renderCell']> = {
  'email-kind': (value) => {
    // AUSGEHEND and AUSGEHEND_HTML thus share one icon and one label. A kind outside the table,
    // including null, ends as a question mark.
    const kind = String(value).replace('_HTML', '')
    const Icon = mailKinds[kind as keyof typeof mailKinds]
    return Icon ? <Icon size={16} aria-label={findText(`FIELDS.values.kind.${kind}`)} /> : '?'
  },
  'invoice-credit': (value) => (Number(value) < 0 ? 'G' : ''),
}

/**
 * Drops the columns whose fields are inaccessible to the user. A column without its own alignment
 * is placed on the left if it is primary and on the right otherwise.
 */
function useWidgetColumns({ entity, columns }: WidgetDefinition) {
  const { isInaccessible } = useInaccessibleFields()
  return columns
    .filter(({ accessor }) => !isInaccessible(entity, accessor))
    .map(
      ({ accessor, primary, type, align, modifiers }: WidgetColumn): CardColumn => ({
        field: accessor,
        primary,
        type,
        currencyField: currencyOf(entity, accessor),
        align: align ?? (primary ? 'left' : 'right'),
        isUpperCase: modifiers?.includes('uppercase'),
        renderCell: type ? cells[type] : undefined,
      }),
    )
}

/** Whether a condition hides documents that are attached to another one. */
const isTopLevel = (item: DataFilterItem) =>
  Number((item as Record<string, FilterCondition>)[DOCUMENT_PARENT_FIELD]?.$eq) === 0

/** Whether the list of documents has this condition itself: its address names the class, and it hides attachments. */
const isOfDocumentList = (item: DataFilterItem) => 'infoWindowName' in item || isTopLevel(item)

/** The links of a widget: to its records, to a new one and to the whole list. */
export function useWidgetLinks(definition: WidgetDefinition) {
  useT()
  const { entity, documentClass, filters } = definition
  const file = useFilePage()
  const { type, id, path, contactId, contactName } = file
  // The base of the addresses for existing and new records. It lies within the path of the file,
  // so the form belongs to the open customer, supplier or project.
  const form = `${path}/details/${segmentOf(entity, documentClass)}`
  // This is false until the name is loaded, and the widget has no link to the list until then.
  // Conditions that the document list sets itself are not passed on, so they are not applied
  // twice.
  const settings =
    // The sub-projects, whose records belong to the list, are loaded with the name.
    file.name !== undefined &&
    settingsOfOwner(entity, file, {
      contact: contactId ? { id: contactId, name: contactName } : undefined,
      widget: { name: fileWidgetTitle(definition), conditions: filters.filter((item) => !isOfDocumentList(item)) },
    })
  // With contact 7 of customer 12 chosen, the address ends in
  // "/new?template=contact:7:customer:12". Without a contact it ends in "/new".
  return {
    newHref: `${form}/new${contactId ? `?template=contact:${contactId}:${type}:${id}` : ''}`,
    listHref: settings ? listLink(entity, { variant: documentClass, within: path, ...settings }) : undefined,
    getItemHref: (record: { id: number | string }) => `${form}/${record.id}`,
  }
}
