import type { ComponentType } from 'react'
import { UserRight } from '../../data/rights.ts'
import { TimeCardStatistic } from '../card/TimeCardStatistic.tsx'
import { ManagementFiguresStatistic } from './ManagementFiguresStatistic.tsx'
import {
  SalesVolumeByArticleStatistic,
  SalesVolumeByCostCenterStatistic,
  SalesVolumeByCustomerStatistic,
  SalesVolumeYearStatistic,
} from './SalesStatistics.tsx'
import { StatisticDashboard } from './StatisticDashboard.tsx'

interface Statistic {
  id: string
  Screen: ComponentType
  /** Offered only to who holds one of them. */
  anyOfRights?: readonly UserRight[]
}

/** Every statistic in its group, by the last part of its address. Their names are the texts "STATISTIC.…". */
export const statisticGroups: readonly { id: string; statistics: readonly Statistic[] }[] = [
  {
    id: 'common',
    statistics: [
      { id: 'dashboard', Screen: StatisticDashboard },
      {
        id: 'timecard',
        Screen: TimeCardStatistic,
        anyOfRights: [
          UserRight.Zeitkarte_Alle,
          UserRight.Zeitkarte_AnsichtEigene,
          UserRight.Zeitkarte_AnsichtEigeneUndZugeordneteMitarbeiter,
        ],
      },
    ],
  },
  {
    id: 'erp',
    statistics: [
      { id: 'salesvolumebycustomer', Screen: SalesVolumeByCustomerStatistic },
      { id: 'salesvolumebycostcenter', Screen: SalesVolumeByCostCenterStatistic },
      { id: 'salesvolumebyitem', Screen: SalesVolumeByArticleStatistic },
      { id: 'salesvolumeyear', Screen: SalesVolumeYearStatistic },
      { id: 'companyreport', Screen: ManagementFiguresStatistic },
    ],
  },
]

/** The group that an address names or in which its statistic stands, and the statistic. */
export function findStatistic(id: string | undefined) {
  const group = statisticGroups.find((group) => group.id === id || group.statistics.some((one) => one.id === id))
  return { group, statistic: group?.statistics.find((one) => one.id === id) }
}
