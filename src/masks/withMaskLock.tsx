import { type ComponentType, use } from 'react'
import { ObjectLockContext } from '../data/locks.tsx'
import { useMayEdit } from './mask.tsx'

interface Lockable {
  disabled?: boolean
}

/**
 * Makes a control that cannot be used while somebody else holds the record or the user may not change it.
 * Whoever passes `disabled`, be it false, decides alone.
 */
export function withMaskLock<P extends Lockable>(Control: ComponentType<P>) {
  return function MaskControl(props: P) {
    const { locked } = use(ObjectLockContext)
    const mayEdit = useMayEdit()
    return <Control {...props} disabled={props.disabled ?? (locked || !mayEdit)} />
  }
}
