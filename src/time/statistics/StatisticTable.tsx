import { useMemo } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { dayOf, formatDateTime } from '../../i18n/dates.ts'
import { formatNumber } from '../../i18n/numbers.ts'
import { type TextKey, useLanguage, useT } from '../../i18n/texts.ts'
import { useIsScreenFrom, useRemToPx } from '../../lib/dom.ts'
import type { Column } from '../../tables/columns.ts'
import { Amount } from '../../tables/grid/Amount.tsx'
import { BasicTable } from '../../tables/grid/BasicTable.tsx'
import { extremes, type FigureTable, totalRow } from './figures.ts'
import css from './StatisticTable.module.css'

export interface StatisticTableProps {
  table: FigureTable
  /** The title of the name column. */
  title: TextKey
  nameWidth?: number
  /** The date format of the column titles. */
  monthFormat?: string
  /** Set to false if the rows have different units. */
  hasSums?: boolean
  pending: boolean
}

/** A table with names on the left, a column for each month, and sums. */
export function StatisticTable(props: StatisticTableProps) {
  const { table, title, monthFormat = 'MMM yyyy', hasSums = true, pending } = props
  const { periods, rows } = table
  const language = useLanguage()
  const lines = useSetting(SettingsCatalogue.tablesLayoutBordersStatistics()).value
  const isWide = useIsScreenFrom('md')
  const nameWidth = props.nameWidth ?? (isWide ? 300 : 150)
  const rem = useRemToPx(1)
  const total = useMemo(() => totalRow(table), [table])
  const columns = useMemo((): Column[] => {
    const figure = { cell: Figure, FooterCell: Total, alignment: 'right' } as const
    // Columns are as narrow as their longest figure, so that a whole year fits on the screen.
    const widthFor = (figures: number[]) =>
      Math.ceil(rem * (1.2 + 0.54 * Math.max(8, ...figures.map((figure) => written(figure).length + 1))))
    const all = [total, ...rows]
    const monthWidth = widthFor(extremes(all.map(({ figures }) => figures)))
    const sumWidth = widthFor(extremes([all.map(({ sum }) => sum)]))
    return [
      { id: 'name', title, width: nameWidth, sticky: 'left', cell: Name },
      ...(hasSums ? [{ ...figure, cell: Sum, id: 'sum', title: 'COMMON.SUM', width: sumWidth }] : []),
      ...periods.map((period, place) => ({
        ...figure,
        id: `figures.${place}`,
        title: formatDateTime(dayOf(period), monthFormat),
        width: monthWidth,
      })),
    ]
    // oxlint-disable-next-line react/exhaustive-deps -- the names of the months
  }, [periods, rows, total, title, nameWidth, hasSums, monthFormat, language, rem])
  return (
    <BasicTable
      className={css.table}
      mode="client"
      columns={columns}
      data={rows}
      allItemsCount="rowsLength"
      pending={pending}
      noRowsRenderer={<Nothing />}
      lines={lines}
      // Names have up to three lines on narrow screens.
      rowHeightRem={isWide ? undefined : 3.5}
      noHeaderSeperator
      reordableColumns
      selectableRows
      selectableMultiple={false}
      displayFooter={hasSums && rows.length > 0}
      footerData={total}
    />
  )
}

const Name = ({ value }: { value: string }) => (
  <span className={css.name} title={value}>
    {value}
  </span>
)

/** Formats whole euros; empty for 0. */
const written = (figure: number) => (Math.round(figure) ? formatNumber(figure, { maximum: 0 }) : '')

const Figure = ({ value }: { value: number }) => <span data-minus={value < 0 || undefined}>{written(value)}</span>
const Sum = ({ value }: { value: number }) => (
  <strong className={css.sum}>
    <Figure value={value} />
  </strong>
)
const Total = ({ value }: { value: number }) => (
  <span data-minus={value < 0 || undefined}>
    <Amount value={Math.round(value)} hangsUnit minimumFractionDigits={0} maximumFractionDigits={0} />
  </span>
)

const Nothing = () => <p className={css.nothing}>{useT()('LISTS_PAGES.NO_RESULTS.DEFAULT')}</p>
