import { createContext, use, useState } from 'react'
import { useStable } from '../lib/equal.ts'
import { EntityMask, type MaskProps } from './screens.tsx'
import { NavigationOverlay } from './stack/NavigationOverlay.tsx'
import type { ViewStackItem } from './stack/StackProvider.tsx'

type Callbacks = Pick<MaskProps, 'onAfterSave' | 'onOpenMask'>

interface Props extends Omit<MaskProps, 'openTab' | 'entityVariant'> {
  open: boolean
  onClose: () => void
  /** The drawer has slid out. */
  onExited?: () => void
}

/** The form of a record in a drawer over the current view, without an address. Each opening starts afresh. */
export function MaskModal({ open, onClose, onExited, onAfterSave, onOpenMask, ...props }: Props) {
  const wanted = useStable(props)
  const [shown, show] = useState<{ open: boolean; wanted?: object; view?: ViewStackItem }>({ open: false })
  if (open !== shown.open || (open && wanted !== shown.wanted))
    show({ open, wanted, view: open ? { view: <ModalMask {...wanted} /> } : shown.view })
  return (
    <ModalCallbacks value={{ onAfterSave, onOpenMask }}>
      <NavigationOverlay
        open={open}
        close={onClose}
        initialView={shown.view}
        onExited={() => {
          show((old) => ({ ...old, view: undefined }))
          onExited?.()
        }}
      />
    </ModalCallbacks>
  )
}

/** New functions in every render of the caller must not build the form anew. */
const ModalCallbacks = createContext<Callbacks>({})

const ModalMask = (props: MaskProps) => <EntityMask {...props} {...use(ModalCallbacks)} />
