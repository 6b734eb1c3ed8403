import { useMemo } from 'react'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { keyFigures } from './figures.ts'
import { StatisticPeriodPicker } from './StatisticPeriodPicker.tsx'
import { TableStatistic } from './StatisticScreen.tsx'
import { useChosenBusinessYear } from './useBusinessYear.ts'

/** The figures by which the management steers, as the server names and computes them. */
export function ManagementFiguresStatistic() {
  const { picker, range, isWaiting } = useChosenBusinessYear()
  const answer = useDataProvider(
    { entity: 'managementDashboard', data: { figure: null, year: null, month: null, value: null }, vars: range },
    isWaiting,
  )
  const table = useMemo(() => keyFigures(answer.data), [answer.data])
  return (
    <TableStatistic
      title="MANAGMENT"
      hasSums={false}
      controls={<StatisticPeriodPicker {...picker} />}
      {...{ answer, isWaiting, table }}
    />
  )
}
