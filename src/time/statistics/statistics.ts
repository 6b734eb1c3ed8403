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
  /** Users need one of these rights to see the statistic. */
  anyOfRights?: readonly UserRight[]
}

/** All statistics by group. The id is the last part of the address, and names the text "STATISTIC.…". */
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

/** Finds the group and the statistic for an address, which names either. */
export function findStatistic(id: string | undefined) {
  const group = statisticGroups.find((group) => group.id === id || group.statistics.some((one) => one.id === id))
  return { group, statistic: group?.statistics.find((one) => one.id === id) }
}
