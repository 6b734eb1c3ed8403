import { DateTime } from 'luxon'
import { useMemo } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { dayOf, formatDateTime } from '../../i18n/dates.ts'
import { useLanguage, useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import type { Column, TableRecord } from '../../tables/columns.ts'
import { BasicTable } from '../../tables/grid/BasicTable.tsx'
import type { TableInstance } from '../../tables/grid/types.ts'
import { formatMinutes } from '../hours.ts'
import { Minutes, Result } from './Minutes.tsx'
import css from './TimeCardDayTable.module.css'
import { type CardDay, sumOfDays } from './timeCard.ts'

interface Props {
  table: TableInstance
  days: CardDay[]
  pending: boolean
  /** The target for the whole month, in minutes. */
  maxTarget: number
  /** The last day of the closed period. Days up to this date are read-only. */
  closedUntil?: string | null
}

/** A table with a row for each day of a month. */
export function TimeCardDayTable({ table, days, pending, maxTarget, closedUntil }: Props) {
  const t = useT()
  const language = useLanguage()
  const lines = useSetting(SettingsCatalogue.tablesLayoutBordersStatistics()).value
  const isWide = useIsScreenFrom('sm')
  const columns = useMemo((): Column[] => {
    const minutes = { cell: Minutes, FooterCell: Minutes, alignment: 'right', sortable: false } as const
    const ResultSum = ({ value }: { value: number }) => (
      <b>
        <Result value={value} />
      </b>
    )
    const result = { ...minutes, cell: Result, FooterCell: ResultSum } as const
    const Target = ({ value }: { value: number }) => (
      <span className={css.target}>
        <Minutes value={value} />
        {maxTarget > 0 && <small>({formatMinutes(maxTarget)})</small>}
      </span>
    )
    const known: Column[] = [
      {
        id: 'id',
        title: 'COMMON.DATE',
        width: isWide ? 100 : 92,
        sticky: 'left',
        fixed: true,
        cell: isWide ? Day : ShortDay,
      },
      {
        id: 'presences',
        title: `${t('COMMON.BEGINNING')} / ${t('COMMON.END')}`,
        width: isWide ? 118 : 102,
        sortable: false,
        cell: Presences,
      },
    ]
    const paid: Column = { ...minutes, id: 'paid', title: 'COMMON.PAYED', width: isWide ? 68 : 54, cell: Paid }
    const results: Column[] = [
      { ...result, id: 'difference', title: 'COMMON.DAY', width: isWide ? 64 : 52 },
      { ...result, id: 'balance', title: 'COMMON.BALANCE', width: isWide ? 68 : 58, FooterCell: undefined },
    ]
    const parts: Column[] = [
      { ...minutes, id: 'pause', title: 'COMMON.PAUSE', width: isWide ? 64 : 50 },
      { ...minutes, id: 'target', title: 'COMMON.SHOULD', width: isWide ? 66 : 76, FooterCell: Target },
      { ...minutes, id: 'gross', title: 'TIME_TRACKER.PRESENCE', width: 88 },
    ]
    return [
      ...known,
      // On phones, the results come first, because the screen has no room for the other columns.
      ...(isWide ? [...parts, paid, ...results] : [paid, ...results, ...parts]),
      { ...minutes, id: 'projectTime', title: 'COMMON.PROJECTTIME', width: 84 },
      { ...minutes, id: 'deviation', title: 'COMMON.DIFF_WORKINGTIME', width: 90 },
    ]
    // oxlint-disable-next-line react/exhaustive-deps -- the names of the days
  }, [t, language, maxTarget, isWide])
  const closed = dayOf(closedUntil)
  return (
    <BasicTable
      fitContentHeight
      className={css.table}
      table={table}
      mode="client"
      columns={columns}
      data={days}
      allItemsCount="rowsLength"
      pending={pending}
      lines={lines}
      noHeaderSeperator
      reordableColumns
      selectableRows
      selectableMultiple={false}
      prepareRowDisplayModifiers={({ id, absence, presences }: TableRecord) => ({
        isShade1: !!closed && id <= closed,
        isShade6: !presences.length && (DateTime.fromISO(id).weekday > 5 || absence?.kind === 'holiday'),
      })}
      displayFooter
      footerData={useMemo(() => sumOfDays(days), [days])}
    />
  )
}

const Day = ({ value, letters }: { value: string; letters?: number }) => (
  <>
    {formatDateTime(value, 'ccc')?.slice(0, letters).replace(/\.?$/, '. ')}
    {formatDateTime(value, 'dd.MM')}
  </>
)
const ShortDay = ({ value }: { value: string }) => <Day value={value} letters={2} />

/** The figure that stands out on phones. */
const Paid = ({ value }: { value?: number | null }) => (
  <span className={css.paid}>
    <Minutes value={value} />
  </span>
)

/** The reason for a day off, and the times: on half a day of vacation, there are both. */
function Presences({ row }: { row: { original: TableRecord } }) {
  const t = useT()
  const { absence, presences } = row.original as CardDay
  const nameOf = ({ kind, name }: NonNullable<CardDay['absence']>) =>
    kind === 'requested' ? `${name}: ${t('VACATION.REQUESTED')}` : name
  return (
    <span className={css.presences}>
      {absence && (
        <span className={css.absence} data-kind={absence.kind} title={nameOf(absence)}>
          {nameOf(absence)}
        </span>
      )}
      {presences.map(({ start, end }, index) => (
        <span key={index}>
          {start?.toFormat('HH:mm')} - {end?.toFormat('HH:mm')}
        </span>
      ))}
    </span>
  )
}
