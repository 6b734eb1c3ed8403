import { useCallback } from 'react'
import { useDialogs } from './dialogs.tsx'
import { MaskModal } from './MaskModal.tsx'
import type { MaskProps } from './screens.tsx'

interface FormRequest extends Pick<MaskProps, 'entity' | 'id' | 'template' | 'params' | 'analyticsEntryPoint'> {
  /** Values that a new record starts with. */
  presets?: Record<string, unknown>
  onSaved?: NonNullable<MaskProps['onAfterSave']>
}

/** Opens the form of a record from any screen, without an address: `openForm({ entity: 'task', presets, onSaved })`. */
export function useOpenForm() {
  const { open, close } = useDialogs()
  return useCallback(
    ({ presets, params, onSaved, ...request }: FormRequest) => {
      const { id } = open(MaskModal, {
        ...request,
        params: { ...params, ...(presets && { presetFields: JSON.stringify(presets) }) },
        onClose: () => close(id),
        onAfterSave: (record) => {
          close(id)
          onSaved?.(record)
        },
      })
    },
    [open, close],
  )
}
