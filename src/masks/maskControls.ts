import MenuItem from '@mui/material/MenuItem'
import { BaseActionButton } from '../ui/BaseActionButton.tsx'
import { Chip } from '../ui/Chip.tsx'
import { IconButtonWithTooltip } from '../ui/IconButtonWithTooltip.tsx'
import { SearchableSelectGroup } from '../ui/SearchableSelectGroup.tsx'
import { UnitInput } from '../ui/UnitInput.tsx'
import { withMaskLock } from './withMaskLock.tsx'

// Controls of a form that are no field of their own; those of the fields stand beside their field.
export const MaskBaseActionButton = withMaskLock(BaseActionButton)
export const MaskChip = withMaskLock(Chip)
export const MaskIconButton = withMaskLock(IconButtonWithTooltip)
export const MaskMenuItem = withMaskLock(MenuItem)
export const MaskSearchableSelectGroup = withMaskLock(SearchableSelectGroup)
export const MaskUnitInput = withMaskLock(UnitInput)
