import type { ReactNode } from 'react'
import type { DataProviderResult } from '../../data/useDataProvider.ts'
import { FailedAlert } from '../../ui/FailedAlert.tsx'
import { LoadingLine } from '../../ui/Spinner.tsx'
import css from './StatisticScreen.module.css'
import { StatisticTable, type StatisticTableProps } from './StatisticTable.tsx'

interface Props {
  /** What is shown is chosen with these. */
  controls: ReactNode
  answer: Pick<DataProviderResult<unknown>, 'pending' | 'failed' | 'refetch'>
  /** It is not yet known what to ask for. */
  isWaiting?: boolean
}

/** The frame of every statistic. Figures of another period never stand in for those that could not be loaded. */
export function StatisticScreen({ controls, answer, isWaiting, children }: Props & { children: ReactNode }) {
  const { pending, failed, refetch } = answer
  return (
    <section className={css.screen}>
      {(pending || isWaiting) && <LoadingLine className={css.loading} />}
      <div className={css.controls}>{controls}</div>
      {failed ? <FailedAlert onTryAgain={() => void refetch()} /> : children}
    </section>
  )
}

/** A statistic that is one table. */
export const TableStatistic = ({
  controls,
  answer,
  isWaiting = false,
  ...table
}: Props & Omit<StatisticTableProps, 'pending'>) => (
  <StatisticScreen controls={controls} answer={answer} isWaiting={isWaiting}>
    <StatisticTable {...table} pending={isWaiting || answer.pending} />
  </StatisticScreen>
)
