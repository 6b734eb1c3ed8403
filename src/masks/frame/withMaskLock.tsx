import type { ComponentType } from 'react'
import { useInaccessibleFields } from '../../data/inaccessibleFields.ts'
import { useIsLocked } from '../../data/locks.tsx'
import { useMaskKind, useMayEdit } from '../mask.tsx'

interface Lockable {
  disabled?: boolean
  name?: string
}

/**
 * Disables a control while a colleague is editing the record, or if the user may not change the record or see the
 * field. If the caller sets `disabled`, even to false, only that counts.
 */
export function withMaskLock<P extends { disabled?: boolean }>(Control: ComponentType<P>) {
  return function MaskControl(props: P) {
    const { disabled, name }: Lockable = props
    const isLocked = useIsLocked()
    const mayEdit = useMayEdit()
    const { entity } = useMaskKind()
    const { isInaccessible } = useInaccessibleFields()
    const isHidden = !!entity && !!name && isInaccessible(entity, name)
    return <Control {...props} disabled={disabled ?? (isLocked || !mayEdit || isHidden)} />
  }
}
