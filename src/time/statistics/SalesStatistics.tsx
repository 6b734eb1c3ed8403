import { useMemo, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { businessYearStart } from './businessYear.ts'
import { type CostCenter, CostCenterFilter } from './CostCenterFilter.tsx'
import { salesBySubject, salesByYear } from './figures.ts'
import { StatisticPeriodPicker } from './StatisticPeriodPicker.tsx'
import { TableStatistic } from './StatisticScreen.tsx'
import { useBusinessYear, useChosenBusinessYear, useFirstInvoiceDate } from './useBusinessYear.ts'

const useOnlyLedger = () => useSetting(SettingsCatalogue.statisticConsiderInvoiceLedger()).value

/** Whose sales are counted: the way to choose, and what the server is told. */
function useCostCenterFilter() {
  const [costCenter, choose] = useState<CostCenter | null>(null)
  return { filter: <CostCenterFilter value={costCenter} onChange={choose} />, costCenterFilter: costCenter?.id }
}

/** The same for the business year, month by month. */
function useYearOfSales() {
  const onlyRaInvoices = useOnlyLedger()
  const { picker, range, isWaiting } = useChosenBusinessYear()
  return {
    year: <StatisticPeriodPicker {...picker} />,
    vars: { rangeType: 'MONTH', ...range, onlyRaInvoices },
    isWaiting,
  }
}

const named = { id: null, name: null } as const

export function SalesVolumeByCustomerStatistic() {
  const { year, vars, isWaiting } = useYearOfSales()
  const { filter, costCenterFilter } = useCostCenterFilter()
  const answer = useDataProvider(
    {
      entity: 'statisticSalesVoumeByCustomer',
      data: { columns: [{ rangeStart: null, rows: [{ amount: null, kunde: named }] }] },
      vars: { ...vars, costCenterFilter, useDifferentBillingAddressIfUsed: false },
    },
    isWaiting,
  )
  const columns = answer.data[0]?.columns
  const table = useMemo(() => salesBySubject(columns, ({ kunde }) => kunde), [columns])
  return (
    <TableStatistic
      title="COMMON.CUSTOMER"
      controls={
        <>
          {year}
          {filter}
        </>
      }
      {...{ answer, isWaiting, table }}
    />
  )
}

export function SalesVolumeByArticleStatistic() {
  const { year, vars, isWaiting } = useYearOfSales()
  const { filter, costCenterFilter } = useCostCenterFilter()
  const answer = useDataProvider(
    {
      entity: 'statisticSalesVoumeByItem',
      data: { columns: [{ rangeStart: null, rows: [{ amount: null, artikel: named }] }] },
      vars: { ...vars, costCenterFilter },
    },
    isWaiting,
  )
  const columns = answer.data[0]?.columns
  const table = useMemo(() => salesBySubject(columns, ({ artikel }) => artikel), [columns])
  return (
    <TableStatistic
      title="COMMON.ARTICLE"
      controls={
        <>
          {year}
          {filter}
        </>
      }
      {...{ answer, isWaiting, table }}
    />
  )
}

export function SalesVolumeByCostCenterStatistic() {
  const { year, vars, isWaiting } = useYearOfSales()
  const answer = useDataProvider(
    {
      entity: 'statisticSalesVoumeByCostCenter',
      data: { columns: [{ rangeStart: null, rows: [{ amount: null, costCenter: named }] }] },
      vars,
    },
    isWaiting,
  )
  const columns = answer.data[0]?.columns
  const table = useMemo(() => salesBySubject(columns, ({ costCenter }) => costCenter, 'ohne Kostenstelle'), [columns])
  return <TableStatistic title="COMMON.COST_CENTER" controls={year} {...{ answer, isWaiting, table }} />
}

/** All business years since the first invoice, the present one first. */
export function SalesVolumeYearStatistic() {
  const onlyRaInvoices = useOnlyLedger()
  const { filter, costCenterFilter } = useCostCenterFilter()
  const { current, firstMonth, pending } = useBusinessYear()
  const { firstInvoice, hasInvoices, pending: isLooking } = useFirstInvoiceDate()
  const first = businessYearStart(firstInvoice, firstMonth)
  const years = Array.from({ length: current.year - first.year + 1 }, (_, back) => current.year - back)
  const isWaiting = pending || isLooking
  const answer = useDataProvider(
    {
      entity: 'statisticSalesVolumeYear',
      data: { start: null, items: [{ month: null, amount: null }] },
      vars: { onlyRaInvoices, years, costCenterFilter },
    },
    isWaiting || !hasInvoices,
  )
  const table = useMemo(() => salesByYear(answer.data), [answer.data])
  return (
    <TableStatistic
      title="COMMON.YEAR"
      nameWidth={90}
      monthFormat="MMMM"
      controls={filter}
      {...{ answer, isWaiting, table }}
    />
  )
}
