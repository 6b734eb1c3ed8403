/*
 * Requests the key figures for the business year chosen in the picker and shows them as a table.
 * The chosen range goes straight into the request's variables, and the request is skipped until
 * the beginning of the business year is there.
 */
import { useMemo } from 'react'
import { isThere, together } from '../../data/answers.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { keyFigures } from './figures.ts'
import { StatisticPeriodPicker } from './StatisticPeriodPicker.tsx'
import { TableStatistic } from './StatisticScreen.tsx'
import { useChosenBusinessYear } from './useBusinessYear.ts'

/** Key figures for the management, named and calculated by the server. */
export function ManagementFiguresStatistic() {
  const { picker, range, beginning } = useChosenBusinessYear()
  const answer = useDataProvider({
    entity: 'managementDashboard',
    data: { figure: null, year: null, month: null, value: null },
    vars: range,
    skip: !isThere(beginning),
  })
  // Memoized by the data, so that a render for another reason passes on the same table.
  const table = useMemo(() => keyFigures(answer.data), [answer.data])
  return (
    <TableStatistic
      title="STATISTIC.dashboard"
      hasSums={false}
      controls={<StatisticPeriodPicker {...picker} />}
      table={table}
      answer={together(beginning, answer)}
    />
  )
}
