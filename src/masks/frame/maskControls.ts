import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { Chip } from '../../ui/look/Chip.tsx'
import { withMaskLock } from './withMaskLock.tsx'

// Form controls that are not fields. The controls of fields are defined next to their field.
export const MaskBaseActionButton = withMaskLock(BaseActionButton)
export const MaskChip = withMaskLock(Chip)
