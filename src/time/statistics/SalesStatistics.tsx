/*
 * Shows sales by customer, article and cost centre for one chosen business year, and by year since
 * the first invoice. Small hooks put together the controls and the variables of a request; each
 * screen adds its entity and fields, turns the answer into a table and hands both to
 * `TableStatistic`. The requests depend on the business year, so they are skipped until it is
 * there, and `together` combines that earlier answer with the one of the request.
 */
import { useMemo, useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { isThere, together } from '../../data/answers.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { businessYearStart } from './businessYear.ts'
import { type CostCenter, CostCenterFilter } from './CostCenterFilter.tsx'
import { salesBySubject, salesByYear, withOneForNobody } from './figures.ts'
import { StatisticPeriodPicker } from './StatisticPeriodPicker.tsx'
import { TableStatistic } from './StatisticScreen.tsx'
import { useBusinessYear, useChosenBusinessYear, useFirstInvoiceDate } from './useBusinessYear.ts'

/**
 * The same setting as the invoice ledger checkbox in the header of the statistics.
 */
const useOnlyLedger = () => useSetting(SettingsCatalogue.statisticConsiderInvoiceLedger()).value

/**
 * The choice lives in the state of the calling screen, so it is gone when another statistic opens.
 * With nothing chosen `costCenterFilter` is undefined, not null.
 */
function useCostCenterFilter() {
  const [costCenter, choose] = useState<CostCenter | null>(null)
  return { filter: <CostCenterFilter value={costCenter} onChange={choose} />, costCenterFilter: costCenter?.id }
}

/** The picker of the business year, and the variables of its request. */
function useYearOfSales() {
  const onlyRaInvoices = useOnlyLedger()
  const { picker, range, beginning } = useChosenBusinessYear()
  return {
    controls: <StatisticPeriodPicker {...picker} />,
    vars: { rangeType: 'MONTH', ...range, onlyRaInvoices },
    beginning,
  }
}

/** Like `useYearOfSales`, with a filter for the cost centre. */
function useFilteredYearOfSales() {
  const { controls, vars, beginning } = useYearOfSales()
  const { filter, costCenterFilter } = useCostCenterFilter()
  return {
    controls: (
      <>
        {controls}
        {filter}
      </>
    ),
    vars: { ...vars, costCenterFilter },
    beginning,
  }
}

/**
 * Shared by the requests below: whatever the rows are about, its id and name are asked for.
 */
const named = { id: null, name: null } as const

export function SalesVolumeByCustomerStatistic() {
  const { controls, vars, beginning } = useFilteredYearOfSales()
  const answer = useDataProvider({
    entity: 'statisticSalesVoumeByCustomer',
    data: { columns: [{ rangeStart: null, rows: [{ amount: null, kunde: named }] }] },
    vars: { ...vars, useDifferentBillingAddressIfUsed: false },
    skip: !isThere(beginning),
  })
  // Without a first element `columns` is undefined, and `salesBySubject` gets it like that.
  const columns = answer.data[0]?.columns
  const table = useMemo(() => salesBySubject(columns, ({ kunde }) => kunde), [columns])
  return (
    <TableStatistic title="COMMON.CUSTOMER" table={table} controls={controls} answer={together(beginning, answer)} />
  )
}

export function SalesVolumeByArticleStatistic() {
  const { controls, vars, beginning } = useFilteredYearOfSales()
  const answer = useDataProvider({
    entity: 'statisticSalesVoumeByItem',
    data: { columns: [{ rangeStart: null, rows: [{ amount: null, artikel: named }] }] },
    vars,
    skip: !isThere(beginning),
  })
  const columns = answer.data[0]?.columns
  const table = useMemo(() => salesBySubject(columns, ({ artikel }) => artikel), [columns])
  return (
    <TableStatistic title="COMMON.ARTICLE" table={table} controls={controls} answer={together(beginning, answer)} />
  )
}

export function SalesVolumeByCostCenterStatistic() {
  // No filter for the cost centre here, because the rows are the cost centres.
  const { controls, vars, beginning } = useYearOfSales()
  const answer = useDataProvider({
    entity: 'statisticSalesVoumeByCostCenter',
    data: { columns: [{ rangeStart: null, rows: [{ amount: null, costCenter: named }] }] },
    vars,
    skip: !isThere(beginning),
  })
  const columns = answer.data[0]?.columns
  // Both steps stay in one memo, so that the finished table changes only with `columns`.
  const table = useMemo(
    () =>
      withOneForNobody(
        salesBySubject(columns, ({ costCenter }) => costCenter),
        'ohne Kostenstelle',
      ),
    [columns],
  )
  return (
    <TableStatistic title="COMMON.COST_CENTER" table={table} controls={controls} answer={together(beginning, answer)} />
  )
}

/** All business years since the first invoice, the latest first. */
export function SalesVolumeYearStatistic() {
  const onlyRaInvoices = useOnlyLedger()
  const { filter, costCenterFilter } = useCostCenterFilter()
  const { current, firstMonth, answer: beginning } = useBusinessYear()
  const { firstInvoice, hasInvoices, answer: first } = useFirstInvoiceDate()
  // The year in which the business year of the first invoice began. If `firstMonth` is 4, an
  // invoice of February 2021 belongs to the year from April 2020, so this is 2020.
  const firstYear = businessYearStart(firstInvoice, firstMonth).year
  // Counts down with both ends included: 2024 and 2021 give a length of 4 and the years 2024,
  // 2023, 2022, 2021. A negative length gives an empty list.
  const years = Array.from({ length: current.year - firstYear + 1 }, (_, back) => current.year - back)
  // `years` is derived from both answers, so the request must wait for both. Without invoices it
  // is skipped altogether.
  const known = together(beginning, first)
  const answer = useDataProvider({
    entity: 'statisticSalesVolumeYear',
    data: { start: null, items: [{ month: null, amount: null }] },
    vars: { onlyRaInvoices, years, costCenterFilter },
    skip: !isThere(known) || !hasInvoices,
  })
  const table = useMemo(() => salesByYear(answer.data), [answer.data])
  return (
    <TableStatistic
      title="COMMON.YEAR"
      nameWidth={90}
      monthFormat="MMMM"
      table={table}
      controls={filter}
      answer={together(known, answer)}
    />
  )
}
