import { type ComponentType, useMemo } from 'react'
import { formatDateTime, formatShortDate, readMoment } from '../../i18n/dates.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { findText, textOf, useT } from '../../i18n/texts.ts'
import { valueAt } from '../../lib/paths.ts'
import { plainText } from '../../lib/plainText.ts'
import { type EnumerationName, enumerations, enumerationText } from '../../pickers/enumerations.tsx'
import { CrashBoundary } from '../../ui/crash/CrashBoundary.tsx'
import { FileTypeIcon } from '../../ui/files/FileTypeIcon.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { HighlightedMatch } from '../../ui/lists/HighlightedMatch.tsx'
import { getSearchMatch } from '../../ui/lists/searchMatch.ts'
import { CheckMark } from '../CheckMark.tsx'
import { CustomFieldCell } from '../CustomFieldCell.tsx'
import type { CellProps, GridColumn, StandardCellName } from '../columns.ts'
import { PersonCell } from '../PersonCell.tsx'
import { UserIconCell } from '../UserIconCell.tsx'
import { Amount, type AmountProps, type CurrencyProps, toNumber } from './Amount.tsx'
import { ArticleSinglePriceCell } from './ArticleSinglePriceCell.tsx'
import { AvatarsCell } from './AvatarsCell.tsx'
import css from './cells.module.css'
import { useTableValue } from './useTable.tsx'

/** The standard cells that columns can name as their cell type. */
export const standardCells = {
  Text: TextCell,
  Currency: CurrencyCell,
  ArticleSinglePrice: ArticleSinglePriceCell,
  ArticleKind: ArticleKindCell,
  Date: DateCell,
  Time: TimeCell,
  RequiredTime: RequiredTimeCell,
  Checkbox: CheckboxCell,
  Translated: TranslatedCell,
  Enumeration: EnumerationCell,
  FileIcon: FileIconCell,
  ArrayCell,
  Avatars: AvatarsCell,
  UserIcon: UserIconCell,
  Person: UserCell,
  Custom: CustomFieldCell,
  Placeholder: () => '(Placeholder)',
} satisfies Record<StandardCellName, unknown>

/** The component that draws a column's values; undefined shows the plain value. */
export const cellOf = ({
  cell,
  cellType,
}: Pick<GridColumn, 'cell' | 'cellType'>): ComponentType<CellProps> | undefined =>
  typeof cell === 'function' ? cell : standardCells[cellType as keyof typeof standardCells]

/** Draws a value with a cell. A broken cell shows a dash, so that the user can still read the list and hide the column. */
export const drawCell = (Cell: ComponentType<CellProps>, props: CellProps) => (
  <CrashBoundary key={props.column.id} place={props.row.original} fallback="–">
    <Cell {...props} />
  </CrashBoundary>
)

export function TextCell({ value, column }: CellProps) {
  const isHtml = column.cellParams?.removeHtmlTags
  const text = useMemo(() => (isHtml ? plainText(value) : value), [isHtml, value])
  if (text == null) return null
  const written = writtenOut(text)
  return column.quickSearch ? <SearchedText text={written} /> : written
}

/** A separate component, so that only cells with searchable text subscribe to the search. */
function SearchedText({ text }: { text: string }) {
  const searched = useTableValue(({ state }) => state.searchFilterText)
  return searched ? <HighlightedMatch result={getSearchMatch(text, searched.trim())} /> : text
}

/** A whole number may be a document number, so it is not formatted. */
const writtenOut = (value: unknown) =>
  typeof value === 'number' && !Number.isInteger(value)
    ? formatNumber(value, { minimum: 0, maximum: 12 })
    : String(value)

function CurrencyCell({
  value,
  row,
  column,
  ...props
}: Pick<CellProps, 'value' | 'row' | 'column'> & Omit<CurrencyProps, 'record' | 'cellParams'>) {
  return <Amount {...props} value={value} record={row.original} cellParams={column.cellParams} />
}

export function NumberCell({ value, column, className = '', onEdit, ...digits }: CellProps & AmountProps) {
  const { minimumFractionDigits = 0, maximumFractionDigits = 0 } = column.cellParams ?? digits
  const number = toNumber(value)
  if (!number) return null
  return (
    <span className={`${css.amount} ${className}`} onClick={onEdit}>
      {formatNumber(number, { minimum: minimumFractionDigits, maximum: maximumFractionDigits })}
    </span>
  )
}

/** Shows a date on a card: without the current year, and only the time if it is today. */
export function ShortDateCell({ value, row, column }: CellProps) {
  const format: string = column.cellParams?.format ?? 'dd.MM.yy'
  const date = dateOf(value, row)
  return format.includes('d') ? formatShortDate(date, format.includes('HH')) : formatDateTime(date, format)
}

function DateCell({ value, row, column }: CellProps) {
  const { format = 'DATE_SIMPLE_4YEAR', spanEnd } = column.cellParams ?? {}
  const { [spanEnd as string]: periodEnd, isWholeDay } = row.original
  return formatDateTime(dateOf(value, row), format, { periodEnd, isWholeDay })
}

/** Only appointments store a moment. It is converted to the user's time zone; other dates stay as they are. */
const dateOf = (value: string | null, { original }: CellProps['row']) =>
  original.isWholeDay === undefined ? value : readMoment(value)

export const ClockTimeCell = ({ value }: CellProps) => formatDateTime(value, 'HH:mm')

const HOURS_A_DAY = 8

/** The value is stored in hours. */
function TimeCell({ value, column }: CellProps) {
  return amountOfTime(value, column.cellParams?.convertTo === 'days' ? 1 / HOURS_A_DAY : 1)
}

/** The value is stored in days. */
function RequiredTimeCell({ value, column }: CellProps) {
  return amountOfTime(value, column.cellParams?.convertTo === 'hours' ? HOURS_A_DAY : 1)
}

const amountOfTime = (value: unknown, factor: number) =>
  value == null || value === '' ? null : formatNumber(toNumber(value) * factor, { minimum: 0 })

/** Shows a field of a user after the user's picture. */
function UserCell({ value, row, column }: CellProps) {
  if (!value || row.original.isGrouped) return value
  const id = valueAt(row.original, String(column.accessor).replace(/\w+$/, 'id'))
  return <PersonCell value={{ id, displayName: value }} />
}

function CheckboxCell({ value, row }: CellProps) {
  if (row.original.isGrouped) return value
  return value ? <CheckMark /> : null
}

function TranslatedCell({ value, column }: CellProps) {
  useT()
  if (value == null || value === '') return null
  const { keyPrefix } = column.cellParams ?? {}
  return findText(keyPrefix ? `${keyPrefix}.${value}` : String(value)) ?? String(value)
}

function EnumerationCell({ value, row, column }: CellProps) {
  const t = useT()
  const name: EnumerationName = column.cellParams?.of
  const { none, mark } = enumerations[name]
  const { plain } = column.cellParams ?? {}
  if (value === none) return row.original.isGrouped ? t('COMMON.BLANK') : null
  return (
    <span className={css.marked}>
      {!plain && value && mark?.(value)}
      {enumerationText(name, value)}
    </span>
  )
}

function ArticleKindCell({ value, row }: CellProps) {
  useT()
  if (!value) return null
  if (row.original.isGrouped) return textOf('ARTICLE_KIND.LONG', value) ?? value
  return (
    <Tooltip title={textOf('ARTICLE_KIND.LONG', value)} placement="left">
      <span>{textOf('ARTICLE_KIND.SHORT', value) ?? value}</span>
    </Tooltip>
  )
}

function FileIconCell({ value, row }: CellProps) {
  if (row.original.isGrouped) return value
  return (
    <FileTypeIcon
      fileType={
        String(value || 'BIN')
          .split('.')
          .pop()!
      }
    />
  )
}

function ArrayCell({ row, column }: CellProps) {
  const { accessorKey = column.accessor ?? column.id, separator = ',' } = column.cellParams ?? {}
  const [listName, ...path] = String(accessorKey).split('.')
  const list = row.original[listName!] as unknown[] | null | undefined
  if (!list?.length) return null
  const text = list
    .map((item) => (path.length ? valueAt(item, path.join('.')) : item))
    .filter((value) => value != null && value !== '')
    .map(String)
    .sort()
    .join(separator)
  return (
    <Tooltip title={text}>
      <span>{text}</span>
    </Tooltip>
  )
}
