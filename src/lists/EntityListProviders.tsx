import { type ReactNode, useMemo } from 'react'
import { CustomFieldsProvider } from '../data/customFields.tsx'
import { LockObjectProvider } from '../data/locks.tsx'
import type { DataFilter } from '../data/request.ts'
import type { EntityType } from '../model/index.ts'
import { TablePrefilterProvider } from '../tables/prefilter.tsx'
import { TableEntityContext } from '../tables/view/contexts.tsx'
import { CenteredLoader } from '../ui/CenteredLoader.tsx'
import { OpenMaskProvider } from '../ui/openMask.tsx'
import type { OnOpenMask } from '../ui/screens.tsx'

interface Props {
  entityType: EntityType
  prefilter: DataFilter | null
  onOpenMask: OnOpenMask
  children: ReactNode
}

/** What every list relies on, wherever it is shown: its locks, its custom fields, the way to its forms. */
export function EntityListProviders({ entityType, prefilter, onOpenMask, children }: Props) {
  const entity = useMemo(() => ({ entityType }), [entityType])
  return (
    <TablePrefilterProvider prefilter={prefilter}>
      <OpenMaskProvider onOpenMask={onOpenMask}>
        <LockObjectProvider entity={entityType}>
          <TableEntityContext value={entity}>
            <CustomFieldsProvider key={entityType} entity={entityType} fallback={<CenteredLoader />}>
              {children}
            </CustomFieldsProvider>
          </TableEntityContext>
        </LockObjectProvider>
      </OpenMaskProvider>
    </TablePrefilterProvider>
  )
}
