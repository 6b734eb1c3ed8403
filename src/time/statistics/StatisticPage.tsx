/*
 * Shows the statistic that the route names, or links to the statistics if it names only a group or
 * nothing known. The header and the content get the same parameter and both look it up with
 * `findStatistic`, so they agree on what is open.
 */
import { useEffect } from 'react'
import { useParams } from 'react-router'
import { trackEvent } from '../../core/analytics.ts'
import { useDocumentTitle } from '../../core/pageTitle.ts'
import { TenantLink } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import page from '../../ui/look/page.module.css'
import text from '../../ui/look/text.module.css'
import { StatisticHeader, useStatisticTree } from './StatisticHeader.tsx'
import css from './StatisticPage.module.css'
import { findStatistic } from './statistics.ts'

export function StatisticPage() {
  const t = useT()
  const { statisticType } = useParams()
  const { group, statistic } = findStatistic(statisticType)
  useDocumentTitle(t('MORE.STATISTICS'))
  // Depends on the parameter alone, so other renders do not count as opening a statistic.
  useEffect(() => trackEvent('OpenStatistic', { name: statisticType }), [statisticType])
  // The key gives each statistic a new screen with fresh state, even if two of them share a
  // component.
  return (
    <div className={page.page}>
      <StatisticHeader id={statisticType} />
      {statistic ? <statistic.Screen key={statistic.id} /> : <Overview groupId={group?.id} />}
    </div>
  )
}

/** Links to the statistics that the user may see, of one group or of all. */
function Overview({ groupId }: { groupId: string | undefined }) {
  const t = useT()
  // Without `groupId` all groups pass. A group that is missing in the user's tree leaves the page
  // without links.
  const groups = useStatisticTree().filter(({ id }) => !groupId || id === groupId)
  return (
    <div className={page.reading}>
      <nav className={css.overview} aria-label={t('MORE.STATISTICS')}>
        {groups.map(({ id, label, children }) => (
          <section key={id}>
            <h2 className={text.heading4}>{label}</h2>
            <ul>
              {children?.map((statistic) => (
                <li key={statistic.id}>
                  <TenantLink to={`/more/statistic/${statistic.id}`}>{statistic.label}</TenantLink>
                </li>
              ))}
            </ul>
          </section>
        ))}
      </nav>
    </div>
  )
}
