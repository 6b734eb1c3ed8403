import KitPopover from '@mui/material/Popover'
import { layered } from './layers.tsx'

/** Content that opens at an element. */
export const Popover = layered(KitPopover)
