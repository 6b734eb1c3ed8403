import { createContext, use, useState } from 'react'
import { useStable } from '../../lib/equal.ts'
import { MaskFullscreenProvider } from '../stack/fullscreen.tsx'
import { maskWidths, NavigationOverlayPanel } from '../stack/NavigationOverlayPanel.tsx'
import { StackProvider, type ViewStackItem } from '../stack/StackProvider.tsx'
import { EntityMask, type MaskProps } from './screens.tsx'

export interface MaskModalProps extends Omit<MaskProps, 'entityVariant'> {
  open: boolean
  onClose: () => void
  /** Called after the drawer has slid out. */
  onExited?: () => void
}

/**
 * Shows the form of a record in a drawer over the current view, without its own address. Each opening starts from
 * scratch.
 */
export function MaskModal({ open, onClose, onExited, onAfterSave, ...props }: MaskModalProps) {
  const wanted = useStable(props)
  const [shown, show] = useState<{ open: boolean; wanted?: object; view?: ViewStackItem }>({ open: false })
  if (open !== shown.open || (open && wanted !== shown.wanted))
    show({ open, wanted, view: open ? { view: <ModalMask {...wanted} /> } : shown.view })
  return (
    <AfterSaveContext value={onAfterSave}>
      <StackProvider initialView={shown.view} onClose={onClose}>
        <MaskFullscreenProvider entityType={props.entity}>
          {shown.view && (
            <NavigationOverlayPanel
              open={open}
              className={maskWidths[props.entity]}
              onExited={() => {
                show((now) => (now.open ? now : { ...now, view: undefined }))
                onExited?.()
              }}
            />
          )}
        </MaskFullscreenProvider>
      </StackProvider>
    </AfterSaveContext>
  )
}

/** Passed by context: otherwise a new function in every render of the caller would mount the form again. */
const AfterSaveContext = createContext<MaskProps['onAfterSave']>(undefined)

const ModalMask = (props: MaskProps) => <EntityMask {...props} onAfterSave={use(AfterSaveContext)} />
