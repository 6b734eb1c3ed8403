import MenuItem from '@mui/material/MenuItem'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { SearchableSelectGroup } from '../../ui/fields/SearchableSelectGroup.tsx'
import { UnitInput } from '../../ui/fields/UnitInput.tsx'
import { Chip } from '../../ui/look/Chip.tsx'
import { withMaskLock } from './withMaskLock.tsx'

// Form controls that are not fields. The controls of fields are defined next to their field.
export const MaskBaseActionButton = withMaskLock(BaseActionButton)
export const MaskChip = withMaskLock(Chip)
export const MaskIconButton = withMaskLock(IconButtonWithTooltip)
export const MaskMenuItem = withMaskLock(MenuItem)
export const MaskSearchableSelectGroup = withMaskLock(SearchableSelectGroup)
export const MaskUnitInput = withMaskLock(UnitInput)
