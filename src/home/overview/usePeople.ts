import { PersonFilterType, SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useUser } from '../../core/user.tsx'
import { useDataProvider, WHOLE_LIST } from '../../data/useDataProvider.ts'
import type { Shown } from './countedKinds.ts'

/** The users whose records count: undefined for all, null while the department is unknown. */
export function usePeople(): { people: Shown['people'] | null; failed?: boolean; refetch?: () => unknown } {
  const whose = useSetting(SettingsCatalogue.overviewPersonFilterConfig()).value
  const { benutzerCode = 0, displayName, departmentName } = useUser() ?? {}
  const isOfDepartment = whose === PersonFilterType.department && !!departmentName
  const { data, pending, failed, refetch } = useDataProvider(
    {
      entity: 'user',
      operationName: 'GetUsersOfDepartment',
      data: { id: null, displayName: null },
      filter: [
        { departmentName: { $eq: `%${departmentName}%` } },
        { hasLeft: { $eq: false } },
        { userKind: { $ne: 'RESSOURCE' } },
      ],
      skip: !isOfDepartment,
    },
    WHOLE_LIST,
  )
  if (whose === PersonFilterType.all) return { people: undefined }
  if (pending || failed) return { people: null, failed, refetch }
  const colleagues = data.filter((user) => user !== null)
  return { people: colleagues.length ? colleagues : [{ id: benutzerCode, displayName }] }
}
