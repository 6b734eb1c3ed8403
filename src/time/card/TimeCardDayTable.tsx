import { DateTime } from 'luxon'
import { useMemo } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { dayOf, formatDateTime } from '../../i18n/dates.ts'
import { useLanguage, useT } from '../../i18n/texts.ts'
import { BasicTable } from '../../tables/grid/BasicTable.tsx'
import type { TableInstance, TableRecord } from '../../tables/grid/types.ts'
import type { Column } from '../../tables/schema.ts'
import { formatMinutes } from '../hours.ts'
import { Minutes } from './Minutes.tsx'
import css from './TimeCardDayTable.module.css'
import { type CardDay, sumsOf } from './timeCard.ts'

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
  const columns = useMemo((): Column[] => {
    const minutes = { cell: Minutes, FooterCell: Minutes, alignment: 'center', sortable: false } as const
    const Target = ({ value }: { value: number }) => (
      <>
        <Minutes value={value} />
        {maxTarget > 0 && <small className={css.whole}>({formatMinutes(maxTarget)})</small>}
      </>
    )
    return [
      { id: 'id', title: 'COMMON.DATE', width: 98, sticky: 'left', fixed: true, cell: Day },
      {
        id: 'presences',
        title: `${t('COMMON.BEGINNING')} / ${t('COMMON.END')}`,
        width: 110,
        alignment: 'center',
        sortable: false,
        cell: Presences,
      },
      { ...minutes, id: 'pause', title: 'COMMON.PAUSE', width: 70 },
      { ...minutes, id: 'target', title: 'COMMON.SHOULD', width: 60, FooterCell: Target },
      { ...minutes, id: 'gross', title: 'COMMON.IS', width: 60 },
      { ...minutes, id: 'paid', title: 'COMMON.PAYED', width: 80 },
      { ...minutes, id: 'difference', title: 'COMMON.DAY', width: 60 },
      { ...minutes, id: 'balance', title: 'COMMON.BALANCE', width: 60, FooterCell: undefined },
      { ...minutes, id: 'projectTime', title: 'COMMON.PROJECTTIME', width: 100 },
      { ...minutes, id: 'deviation', title: 'COMMON.DIFF_WORKINGTIME', width: 100 },
    ]
    // oxlint-disable-next-line react/exhaustive-deps -- the names of the days
  }, [t, language, maxTarget])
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
      prepareRowDisplayModifiers={({ id, absence }: TableRecord) => ({
        isShade1: !!closed && id <= closed,
        isShade6: DateTime.fromISO(id).weekday > 5,
        isShade2: absence?.kind === 'vacation',
        isShade5: absence?.kind === 'holiday',
        isShade4: absence?.kind === 'sickness',
      })}
      displayFooter
      footerData={useMemo(() => sumsOf(days), [days])}
    />
  )
}

const Day = ({ value }: { value: string }) => (
  <span className={css.pair}>
    <span>{formatDateTime(value, 'ccc')?.replace(/\.?$/, '. ')}</span>
    <span>{formatDateTime(value, 'dd.MM')}</span>
  </span>
)

function Presences({ row }: { row: { original: TableRecord } }) {
  const { absence, presences } = row.original as CardDay
  if (absence) return absence.name
  if (!presences[0]?.start) return '...'
  return presences.map(({ start, end }, index) => (
    <span key={index} className={css.pair}>
      <span>{start?.toFormat('HH:mm')}</span>
      <span>{end?.toFormat('HH:mm')}</span>
    </span>
  ))
}
