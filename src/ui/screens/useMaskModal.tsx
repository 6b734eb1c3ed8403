import { useCallback, useMemo } from 'react'
import { useEntityEvents } from '../../data/events.tsx'
import { useDialogs } from '../layers/dialogs.tsx'
import { MaskModal, type MaskModalProps } from './MaskModal.tsx'
import { OpenMaskProvider } from './openMask.tsx'
import type { MaskProps, OpenMaskRequest } from './screens.tsx'

interface MaskRequest extends OpenMaskRequest, Pick<MaskProps, 'analyticsEntryPoint'> {
  /** The initial values of a new record. */
  presets?: Record<string, unknown>
  /** The user has typed some of the initial values, so the form asks before it closes without saving them. */
  isTyped?: boolean
  /** Called after the form has closed, with the record that it has saved. */
  onSaved?: NonNullable<MaskProps['onAfterSave']>
}

/**
 * Opens the form of a record from any screen, without its own address: `openMask({ entity: 'task', presets, onSaved
 * })`.
 */
export function useMaskModal() {
  const { open, close } = useDialogs()
  return useCallback(
    ({ presets, isTyped, params, onSaved, ...request }: MaskRequest) => {
      let created: Record<string, unknown> | undefined
      const { id } = open(MaskOverPage, {
        ...request,
        params: {
          ...params,
          ...(presets && { presetFields: JSON.stringify(presets) }),
          ...(isTyped && { isTyped: 'true' }),
        },
        onCreated: (record) => {
          created = record
        },
        onDeleted: (ids) => {
          if (ids.includes(created?.id)) created = undefined
        },
        onClose: () => {
          close(id)
          if (created) onSaved?.(created)
        },
        onAfterSave: (record) => {
          close(id)
          onSaved?.(record)
        },
      })
    },
    [open, close],
  )
}

/** Forms that this form opens appear above it, because it has no address that they could replace. */
function MaskOverPage({ onDeleted, ...props }: MaskModalProps & { onDeleted: (ids: readonly unknown[]) => void }) {
  const handler = useMaskModal()
  useEntityEvents((event) => {
    if (event.type === 'delete' && event.entity === props.entity) onDeleted(event.ids)
  })
  return (
    <OpenMaskProvider onOpenMask={useMemo(() => ({ handler }), [handler])}>
      <MaskModal {...props} />
    </OpenMaskProvider>
  )
}
