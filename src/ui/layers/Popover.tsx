import type { PaperProps } from '@mui/material/Paper'
import KitPopover, { type PopoverActions, type PopoverProps } from '@mui/material/Popover'
import { useRef, useState } from 'react'
import { useResizeObserver } from '../look/useResizeObserver.ts'
import { passingClicks } from './clickBeneath.ts'
import { layered } from './layers.tsx'

const LayeredPopover = layered(KitPopover)

/** Content that opens at an element. */
export const Popover = (popover: PopoverProps) => <LayeredPopover {...popover} onClose={passingClicks(popover)} />

interface GrowingProps extends Omit<PopoverProps, 'action' | 'slotProps'> {
  slotProps?: { paper?: Partial<PaperProps> }
}

/** Stays on the screen when its content grows, for example because it was still loading. */
export function GrowingPopover({ slotProps, ...popover }: GrowingProps) {
  const action = useRef<PopoverActions>(null)
  const [paper, setPaper] = useState<HTMLElement | null>(null)
  useResizeObserver(paper, () => action.current?.updatePosition())
  return <Popover {...popover} action={action} slotProps={{ paper: { ...slotProps?.paper, ref: setPaper } }} />
}
