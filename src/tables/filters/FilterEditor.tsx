import { type ComponentType, cloneElement, createElement, type ReactElement, useState } from 'react'
import { notify } from '../../core/notify.ts'
import { findText, useT } from '../../i18n/texts.ts'
import { activityKinds } from '../../pickers/activityKinds.ts'
import { BusinessPartnerPicker } from '../../pickers/BusinessPartnerPicker.tsx'
import { ContactPicker } from '../../pickers/ContactPicker.tsx'
import { EnumPicker } from '../../pickers/EnumPicker.tsx'
import { type EnumerationName, enumerationText } from '../../pickers/enumerations.tsx'
import { FixedDataPicker, type PickerProps } from '../../pickers/FixedDataPicker.tsx'
import { GroupsPicker, useGroups } from '../../pickers/GroupPicker.tsx'
import { RecordPicker, type RecordPickerName, recordPickers, usersOfKind } from '../../pickers/RecordPicker.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { createOpenEntries, OpenEntriesContext, useTextsLeftOpen } from '../../ui/fields/openEntry.ts'
import { CheckList } from '../../ui/lists/CheckList.tsx'
import type { GridColumn } from '../columns.ts'
import { useTable, useTableValue } from '../grid/useTable.tsx'
import { DateRangeFilterInput } from './DateRangeFilterInput.tsx'
import { type DateRange, detectDateSpan } from './dateRange.ts'
import { isBareNumber } from './filterKinds.ts'
import { enumerationOf, type FilterChoice, type FilterType, type NumberRange } from './filterTypes.ts'
import { NumberRangeFilterInput } from './NumberRangeFilterInput.tsx'
import { SearchFilterInput } from './SearchFilterInput.tsx'
import { useFilterSetter } from './useFilterSetter.ts'

interface EditorProps<Value> {
  column: GridColumn
  value: Value | undefined
  onChange: (value: Value | null) => void
}
// biome-ignore lint/suspicious/noExplicitAny: each kind has a value of its own
type Editor = ComponentType<EditorProps<any>>

/** The editor of each kind of filter. */
const editors: Partial<Record<FilterType, Editor>> = {
  search: ({ value = '', onChange }) => <SearchFilterInput value={value} onChange={onChange} />,
  number: ({ column, value, onChange }) => (
    <NumberRangeFilterInput {...value} isBare={isBareNumber(column)} onChange={rangeHandler(onChange)} />
  ),
  requiredTime: RequiredTimeEditor,
  date: DateEditor,
  boolean: YesNoEditor,
  booleanNumber: YesNoEditor,
  closedStatus: ClosedStatusEditor,
  Check: CheckEditor,
  emailKind: EmailKindEditor,
  TravelReceiptStatus: TravelReceiptStatusEditor,
  SalesOpportunitiesGroupPicker: OpportunityGroupEditor,
  ObjectType: ActivityKindEditor,
  ...Object.fromEntries(Object.entries(enumerationOf).map(([kind, name]) => [kind, valuesOf(name)])),
}

function valuesOf(name: EnumerationName): Editor {
  return ({ value, onChange }) => <EnumPicker multiple of={name} value={value} onChange={onChange} />
}

/** The pickers of record filters, by entity. */
const pickers: Record<string, Editor> = {
  customField: CustomFieldOptionEditor,
  customerGroup: (editor) => <GroupsPicker entity="customerGroup" {...editor} />,
  supplierGroup: (editor) => <GroupsPicker entity="supplierGroup" {...editor} />,
  projectGroup: (editor) => <GroupsPicker entity="projectGroup" {...editor} />,
  articleGroup: (editor) => <GroupsPicker entity="articleGroup" {...editor} />,
  businessPartner: pickedBy(<BusinessPartnerPicker />),
  customer: pickedBy(<BusinessPartnerPicker entities={['customer']} />),
  supplier: pickedBy(<BusinessPartnerPicker entities={['supplier']} />),
  contact: pickedBy(<ContactPicker />),
  mailAssignStatus: valuesOf('mailAssignStatus'),
  ...Object.fromEntries(
    (Object.keys(recordPickers) as RecordPickerName[]).map((name) => [name, pickedBy(<RecordPicker of={name} />)]),
  ),
  // Resources can be planned like people, so they are offered too.
  user: pickedBy(<RecordPicker of="user" prefilter={usersOfKind('BENUTZER', 'MITARBEITER', 'RESSOURCE')} />),
}

function pickedBy(picker: ReactElement<PickerProps>): Editor {
  return (editor) => <PickerEditor {...editor} picker={picker} />
}

type Filterable = Pick<GridColumn, 'filterType' | 'filterParams'>
const editorOf = ({ filterType, filterParams }: Filterable): Editor | undefined =>
  filterType === 'picker' ? pickers[filterParams?.entity ?? ''] : filterType && editors[filterType]

export const hasFilterEditor = (column: Filterable) => !!editorOf(column)

/** Whether the user can filter by a column, or at least see and remove its condition. */
export const isFilterable = (column: GridColumn) =>
  !!column.filterType && (hasFilterEditor(column) || !!column.filterValue)

/** Edits a column's filter. Every change applies immediately. */
export function FilterEditor({ column }: { column: GridColumn }) {
  const t = useT()
  const setValue = useFilterSetter(column)
  const editor = editorOf(column)
  const [openEntries] = useState(createOpenEntries)
  // The list is not filtered by a text such as "31.02.".
  useTextsLeftOpen(openEntries, (texts) =>
    notify({ text: [column.title, ...texts, t('ERROR.INVALID_VALUE')].join(' | '), variant: 'error' }),
  )
  return (
    <OpenEntriesContext value={openEntries}>
      {editor && createElement(editor, { column, value: column.filterValue?.value, onChange: setValue })}
    </OpenEntriesContext>
  )
}

const rangeHandler = (onChange: (range: NumberRange) => void) => (from: number | null, to: number | null) =>
  onChange({ from, to })

/** The value is stored in days but entered in hours if the column shows hours. */
function RequiredTimeEditor({ column, value = {}, onChange }: EditorProps<NumberRange>) {
  const hours = column.cellParams?.convertTo === 'hours' ? 8 : 1
  const times = (bound: number | null | undefined, factor: number) => (bound == null ? null : bound * factor)
  return (
    <NumberRangeFilterInput
      from={times(value.from, hours)}
      to={times(value.to, hours)}
      onChange={(from, to) => onChange({ from: times(from, 1 / hours), to: times(to, 1 / hours) })}
    />
  )
}

function DateEditor({ value = {}, onChange }: EditorProps<DateRange>) {
  return (
    <DateRangeFilterInput
      {...value}
      onChange={(startDate, endDate) => onChange({ startDate, endDate, span: detectDateSpan(startDate, endDate) })}
    />
  )
}

function YesNoEditor({ value = [], onChange }: EditorProps<FilterChoice[]>) {
  const t = useT()
  return [true, false].map((id) => {
    const others = value.filter((choice) => choice.id !== id)
    const name = t(`BOOLEAN_FILTER.${id}`)
    return (
      <LabeledCheckbox
        key={name}
        label={name}
        checked={others.length < value.length}
        onChange={({ target }) => onChange(target.checked ? [...others, { id, name }] : others)}
      />
    )
  })
}

function ClosedStatusEditor({ value = false, onChange }: EditorProps<boolean>) {
  const texts = `${useTable().entity?.toUpperCase()}.CLOSED_STATUS`
  return [true, false].map((hidden) => (
    <LabeledCheckbox
      key={String(hidden)}
      control="radio"
      name="closedStatus"
      label={findText(`${texts}.${hidden ? 'HIDE_CLOSED' : 'SHOW_ALL'}`)}
      checked={value === hidden}
      onChange={() => onChange(hidden)}
    />
  ))
}

function CheckEditor({ value, onChange }: EditorProps<string>) {
  const t = useT()
  return (
    <LabeledCheckbox
      label={t('FILTERS.CHECKED_ITEMS_ONLY')}
      checked={value === 'true'}
      onChange={({ target }) => onChange(target.checked ? 'true' : null)}
    />
  )
}

/** The options of a custom field. */
function CustomFieldOptionEditor({ column, value = [], onChange }: EditorProps<{ id: string; name: string }[]>) {
  const options = (column.cellParams?.fieldOptions ?? []) as string[]
  return <CheckList all={options.map((name) => ({ id: name, name }))} value={value} onChange={onChange} />
}

function OpportunityGroupEditor({ value = [], onChange }: EditorProps<FilterChoice[]>) {
  const groups = useGroups('salesOpportunityGroup') ?? []
  return (
    <CheckList all={groups} value={groups.filter(({ id }) => value.some((one) => one.id === id))} onChange={onChange} />
  )
}

/** Offers the values that occur in the column under the other filters, each with its count. */
function PickerEditor({
  column,
  value,
  onChange,
  picker,
}: EditorProps<FilterChoice[]> & { picker: ReactElement<PickerProps> }) {
  const table = useTable()
  const filters = useTableValue(({ state }) => state.filters)
  const { filter } = table.toFilter(filters.filter(({ id }) => id !== column.id))
  // The server can count by paths with two steps and by the paths in `countedPaths`.
  const isCounted = column.id.split('.').length === 2 || countedPaths.includes(column.id)
  const { lookupType, multiple = true, choices } = column.filterParams ?? {}
  return cloneElement(picker, {
    layout: 'advanced',
    multiple,
    vars: lookupType ? { type: lookupType } : undefined,
    favorites: false,
    ...(choices && { prefilter: choices }),
    value,
    onChange,
    filterConfig:
      table.rowEntity && isCounted && filter
        ? { parentEntityType: table.rowEntity, field: column.id, filter }
        : undefined,
  })
}

const countedPaths = [
  'businessPartner.data.id',
  'businessPartnerContactCombined.contact.id',
  'businessPartnerContactCombined.businessPartner.data.id',
]

/** The server stores incoming mails and drafts as two kinds each, plain and HTML. The user sees one choice for both. */
function EmailKindEditor({ value, onChange }: EditorProps<FilterChoice[]>) {
  const choice = (id: string) => ({ id, name: enumerationText('eMailKind', id) })
  const withTwin = ({ id }: FilterChoice) =>
    id === 'AUSGEHEND' ? [choice(id)] : [choice(String(id)), choice(`${id}_HTML`)]
  return (
    <EnumPicker
      multiple
      of="eMailKind"
      value={value?.filter(({ id }) => !String(id).endsWith('_HTML'))}
      onChange={(chosen: FilterChoice[]) => onChange(chosen.flatMap(withTwin))}
    />
  )
}

function ActivityKindEditor({ value, onChange }: EditorProps<FilterChoice[]>) {
  const t = useT()
  const kinds = Object.entries(activityKinds).map(([id, { title }]) => ({ id, name: t(title) }))
  return <FixedDataPicker multiple dataSet={kinds} value={value} onChange={onChange} />
}

function TravelReceiptStatusEditor({ value, onChange }: EditorProps<string>) {
  return (
    <EnumPicker
      of="travelReceiptStatus"
      clearable={false}
      value={value ? { id: value } : null}
      onChange={(chosen: FilterChoice) => onChange(String(chosen.id))}
    />
  )
}
