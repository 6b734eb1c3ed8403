import { useEffect } from 'react'
import { useParams } from 'react-router'
import { trackEvent } from '../../core/analytics.ts'
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { useT } from '../../i18n/texts.ts'
import page from '../../ui/look/page.module.css'
import { StatisticHeader } from './StatisticHeader.tsx'
import { findStatistic } from './statistics.ts'

export function StatisticPage() {
  const t = useT()
  const { statisticType } = useParams()
  const { statistic } = findStatistic(statisticType)
  useDocumentTitle(t('MORE.STATISTICS'))
  useEffect(() => trackEvent('OpenStatistic', { name: statisticType }), [statisticType])
  return (
    <div className={page.page}>
      <StatisticHeader id={statisticType} />
      {statistic && <statistic.Screen key={statistic.id} />}
    </div>
  )
}
