import { type ReactNode, use, useMemo } from 'react'
import { ObjectLockContext, ObjectLockScope } from '../../data/locks.tsx'

interface Props {
  forceLock?: boolean
  /** Said in the banner in place of who holds the record. */
  lockReason?: string
  children: ReactNode
}

/** Makes everything below it read-only for a reason of the form's own. */
export function MaskLockProvider({ forceLock = false, lockReason, children }: Props) {
  const lock = use(ObjectLockContext)
  const forced = useMemo(
    () => ({ ...lock, locked: forceLock || lock.locked, lockReason }),
    [lock, forceLock, lockReason],
  )
  return <ObjectLockScope value={forced}>{children}</ObjectLockScope>
}
