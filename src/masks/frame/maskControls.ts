import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { Chip } from '../../ui/look/Chip.tsx'
import { withMaskLock } from './withMaskLock.tsx'

// Controls of a form that are no field of their own; those of the fields stand beside their field.
export const MaskBaseActionButton = withMaskLock(BaseActionButton)
export const MaskChip = withMaskLock(Chip)
