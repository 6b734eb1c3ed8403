import type { MailAssignStatus } from '../../data/enums.ts'
import { t } from '../../i18n/texts.ts'
import { type DateRange, resolveDateSpan } from '../../tables/filters/dateRange.ts'
import { FilterType } from '../../tables/filters/filterTypes.ts'
import type { ColumnFilterEntry } from '../../tables/grid/types.ts'
import { decodeListSettings, encodeListSettings } from '../../tables/listSettings.ts'
import { assignedStatuses } from './mailboxContent.ts'

/** Converts the list's filters to the arguments of the server's query for mails. */
export function readMailboxContentFilters(filters: readonly ColumnFilterEntry[]) {
  const refused = filters.find(({ value }) => value.filterType === FilterType.Unknown)?.id
  const valueOf = (column: string) => (refused ? undefined : filters.find(({ id }) => id === column)?.value.value)
  const range: DateRange = valueOf('date') ?? {}
  const { startDate, endDate } = resolveDateSpan(range.startDate, range.endDate)
  const chosen: { id: MailAssignStatus }[] = valueOf('status') ?? []
  return {
    /** The column whose filter cannot be sent. */
    refused,
    startDate: startDate?.toISODate() ?? null,
    endDate: endDate?.toISODate() ?? null,
    // The filter has one option for all assigned mails.
    filterStatus: chosen.length
      ? chosen.flatMap(({ id }) => (id === 'ALREADY_ASSIGNED' ? assignedStatuses : [id]))
      : null,
  }
}

/** Adds the filter for unassigned mails to the settings in an address. */
export function withUnassignedOnly(settings: string) {
  const { filter = [], ...others } = decodeListSettings(settings) ?? {}
  const status = 'NOT_YET_ASSIGNED'
  const value = [{ id: status, name: t(`MAIL_ASSIGN_STATUS.${status}`) }]
  return encodeListSettings({
    ...others,
    filter: [...filter.filter(({ id }) => id !== 'status'), { id: 'status', value }],
  })
}
