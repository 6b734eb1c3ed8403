import KitPopover, { type PopoverProps } from '@mui/material/Popover'
import { passingClicks } from './clickBeneath.ts'
import { layered } from './layers.tsx'

const LayeredPopover = layered(KitPopover)

/** Content that opens at an element. */
export const Popover = (popover: PopoverProps) => <LayeredPopover {...popover} onClose={passingClicks(popover)} />
