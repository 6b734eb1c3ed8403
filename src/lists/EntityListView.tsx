import type { ComponentType } from 'react'
import type { DataFilter } from '../data/request.ts'
import type { EntityType } from '../model/index.ts'
import { useOpenOverPage } from '../ui/screens/openMask.tsx'
import type { ListProps } from '../ui/screens/screens.tsx'
import { EntityListProviders } from './EntityListProviders.tsx'

interface Props {
  /** Its forms have addresses below this one. */
  path: string
  entityType: EntityType
  prefilter: DataFilter | null
  List: ComponentType<ListProps>
}

/** The list of a page: its filters stand in the address, its forms open over it. */
export function EntityListView({ path, entityType, prefilter, List }: Props) {
  return (
    <EntityListProviders entityType={entityType} prefilter={prefilter} onOpenMask={useOpenOverPage(path)}>
      <List isPage entityType={entityType} />
    </EntityListProviders>
  )
}
