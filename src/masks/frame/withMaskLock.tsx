import type { ComponentType } from 'react'
import { useInaccessibleFields } from '../../data/inaccessibleFields.ts'
import { useIsLocked } from '../../data/locks.tsx'
import { useMaskKind, useMayEdit } from '../mask.tsx'

interface Lockable {
  disabled?: boolean
  name?: string
}

/**
 * Makes a control that cannot be used while somebody else holds the record, or where the user may not change it or see
 * the field of its name. Whoever passes `disabled`, be it false, decides alone.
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
