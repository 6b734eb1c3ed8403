import MenuItem from '@mui/material/MenuItem'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { SearchableSelectGroup } from '../../ui/fields/SearchableSelectGroup.tsx'
import { UnitInput } from '../../ui/fields/UnitInput.tsx'
import { Chip } from '../../ui/look/Chip.tsx'
import { withMaskLock } from './withMaskLock.tsx'

// Controls of a form that are no field of their own; those of the fields stand beside their field.
export const MaskBaseActionButton = withMaskLock(BaseActionButton)
export const MaskChip = withMaskLock(Chip)
export const MaskIconButton = withMaskLock(IconButtonWithTooltip)
export const MaskMenuItem = withMaskLock(MenuItem)
export const MaskSearchableSelectGroup = withMaskLock(SearchableSelectGroup)
export const MaskUnitInput = withMaskLock(UnitInput)
