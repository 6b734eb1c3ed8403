import type { ReactNode } from 'react'
import type { Answer } from '../../data/answers.ts'
import { FailedAlert } from '../../ui/waiting/FailedAlert.tsx'
import { LoadingLine } from '../../ui/waiting/Spinner.tsx'
import css from './StatisticScreen.module.css'
import { StatisticTable, type StatisticTableProps } from './StatisticTable.tsx'

interface Props {
  /** The controls that choose the period and filters. */
  controls: ReactNode
  answer: Answer
}

/** The frame of every statistic. After an error it shows no figures, because they would be those of another period. */
export const StatisticScreen = ({ controls, answer, children }: Props & { children: ReactNode }) => (
  <section className={css.screen}>
    {answer.pending && <LoadingLine className={css.loading} />}
    <div className={css.controls}>{controls}</div>
    {answer.failed ? <FailedAlert onTryAgain={answer.refetch} /> : children}
  </section>
)

export const TableStatistic = ({ controls, answer, ...table }: Props & Omit<StatisticTableProps, 'pending'>) => (
  <StatisticScreen controls={controls} answer={answer}>
    <StatisticTable {...table} pending={answer.pending} />
  </StatisticScreen>
)
