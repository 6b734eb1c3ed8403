import { type ReactNode, useState } from 'react'
import { useDataProvider } from '../data/useDataProvider.ts'
import type { EntityType } from '../model/index.ts'
import { encodeListSettings, settingsIn, UNREADABLE } from '../tables/listSettings.ts'
import { NO_SETTINGS, PageSettingsContext } from '../tables/listTable.tsx'
import { type ListOwner, settingsOfOwner } from '../tables/ownerSettings.ts'
import { sectionEntities, sections } from '../ui/screens/sections.ts'
import { ComingPart } from '../ui/waiting/Coming.tsx'
import { FailedAlert } from '../ui/waiting/FailedAlert.tsx'

interface Props {
  entity: EntityType
  /** The section of the address, such as "customers". */
  segment: string | undefined
  id: number
  children: ReactNode
}

/**
 * Filters a list below the address of a customer, supplier or project by that record. Links to the list contain the
 * filter; links to a form over the list do not.
 */
export function OwnerFilter({ entity, segment, id, children }: Props) {
  const type = sectionEntities.find((type) => sections[type].segment === segment)
  const [isKnown] = useState(() => !type || !!settingsIn(new URLSearchParams(location.search)))
  const { data, pending, failed, refetch } = useDataProvider(
    {
      untyped: true,
      entity: type ?? 'customer',
      data: { id: null, name: null, ...(type === 'project' && { childProjects: [{ id: null, name: null }] }) },
      filter: [{ id: { $eq: id } }],
      skip: isKnown,
    },
    1,
  )
  if (!type) return children
  if (isKnown) return <PageSettingsContext value={NO_SETTINGS}>{children}</PageSettingsContext>
  if (failed) return <FailedAlert onTryAgain={() => void refetch()} />
  if (pending) return <ComingPart />
  const owner: ListOwner = { name: String(id), ...data[0], type, id }
  // A list that cannot be filtered by the owner refuses the unknown condition.
  const settings = settingsOfOwner(entity, owner) ?? { filter: [{ id: UNREADABLE, value: segment }] }
  return <PageSettingsContext value={encodeListSettings(settings)}>{children}</PageSettingsContext>
}
