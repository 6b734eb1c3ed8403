import { useCallback, useMemo } from 'react'
import { useDialogs } from '../layers/dialogs.tsx'
import { MaskModal, type MaskModalProps } from './MaskModal.tsx'
import { OpenMaskProvider } from './openMask.tsx'
import type { MaskProps, OpenMaskRequest } from './screens.tsx'

interface MaskRequest extends OpenMaskRequest, Pick<MaskProps, 'analyticsEntryPoint'> {
  /** The initial values of a new record. */
  presets?: Record<string, unknown>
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
    ({ presets, params, onSaved, ...request }: MaskRequest) => {
      let created: Record<string, unknown> | undefined
      const { id } = open(MaskOverPage, {
        ...request,
        params: { ...params, ...(presets && { presetFields: JSON.stringify(presets) }) },
        onCreated: (record) => {
          created = record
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
function MaskOverPage(props: MaskModalProps) {
  const handler = useMaskModal()
  return (
    <OpenMaskProvider onOpenMask={useMemo(() => ({ handler }), [handler])}>
      <MaskModal {...props} />
    </OpenMaskProvider>
  )
}
