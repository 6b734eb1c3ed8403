import { useEntityEventsContext } from './events.tsx'
import { useDataMutation } from './save.ts'
import { useDataProvider, WHOLE_LIST } from './useDataProvider.ts'

/** A group of users who see the same projects. */
export interface AccessGroup {
  id: number
  name: string
  users: readonly { id: number; displayName: string }[]
}

export function useAccessGroups() {
  const { data, pending, failed } = useDataProvider(
    {
      live: true,
      entity: 'projectAccessGroup',
      data: { id: null, name: null, users: [{ id: null, displayName: null }] },
      sort: [{ field: 'name', direction: 'ASCENDING' }],
    },
    WHOLE_LIST,
  )
  return { groups: data as readonly AccessGroup[], pending, isLoaded: !pending && !failed }
}

/** Some projects, all projects of the company, or none. */
type ProjectChange = { add: readonly number[] } | { remove: readonly number[] } | { setAll: true } | { unsetAll: true }

/** Shows projects to a group or hides them from it. Refreshes all project lists, because sub-projects change, too. */
export function useChangeAccess() {
  const [save] = useDataMutation({ entity: 'projectAccessGroup', responseData: { id: null } })
  const { emit } = useEntityEventsContext()
  return async ({ id, name }: Pick<AccessGroup, 'id' | 'name'>, projects: ProjectChange) => {
    const { saved } = await save({ id, name }, { relations: { projects } })
    if (saved) emit({ type: 'upsert', entity: 'project' })
  }
}
