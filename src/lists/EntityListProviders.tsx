import { type ReactNode, useState } from 'react'
import { CustomFieldsProvider } from '../data/customFields.tsx'
import { isCustomField } from '../data/customFieldsContext.ts'
import { LockObjectProvider } from '../data/locks.tsx'
import type { EntityType } from '../model/index.ts'
import { decodeListSettings, namesCustomFields, settingsIn } from '../tables/listSettings.ts'
import { useColumnLayoutSettings } from '../tables/useColumnLayoutSettings.ts'
import { useTableLayout } from '../tables/view/tableLayout.ts'
import { OpenMaskProvider } from '../ui/screens/openMask.tsx'
import type { OnOpenMask } from '../ui/screens/screens.tsx'
import { ComingPart } from '../ui/waiting/Coming.tsx'
import { FailedAlert } from '../ui/waiting/FailedAlert.tsx'

interface Props {
  entityType: EntityType
  onOpenMask: OnOpenMask
  children: ReactNode
}

/** The contexts that every list needs: locks, custom fields and the function that opens forms. */
export function EntityListProviders({ entityType, onOpenMask, children }: Props) {
  return (
    <OpenMaskProvider onOpenMask={onOpenMask}>
      <LockObjectProvider entity={entityType}>
        <CustomFieldsProvider
          key={entityType}
          entity={entityType}
          isAwaited={useNamesCustomFields(entityType)}
          fallback={<ComingPart />}
          // Without the custom fields a filter would be missing, and the list would show too much.
          failure={(tryAgain) => <FailedAlert onTryAgain={tryAgain} />}
        >
          {children}
        </CustomFieldsProvider>
      </LockObjectProvider>
    </OpenMaskProvider>
  )
}

/** Whether the list starts with columns, filters or a sort order that need custom fields. */
function useNamesCustomFields(entityType: EntityType) {
  const [layout] = useTableLayout()
  const { arrangement } = useColumnLayoutSettings({ layout, entityType })
  // Reads only the initial settings: a form that opens over the list changes the address, which must not redraw the
  // list.
  const [settings] = useState(() => decodeListSettings(settingsIn(new URLSearchParams(location.search))) ?? {})
  const shown = Object.entries(arrangement?.columns ?? {}).flatMap(([id, { hidden }]) => (hidden === false ? [id] : []))
  return shown.some(isCustomField) || namesCustomFields(settings)
}
