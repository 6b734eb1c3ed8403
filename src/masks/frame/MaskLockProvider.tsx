import { type ReactNode, use, useMemo } from 'react'
import { ObjectLockContext, ObjectLockScope } from '../../data/locks.tsx'

interface Props {
  forceLock?: boolean
  /** Replaces the name of the colleague who is editing the record in the banner. */
  lockReason?: string
  children: ReactNode
}

/** Makes all controls below read-only, for a reason that the form defines. */
export function MaskLockProvider({ forceLock = false, lockReason, children }: Props) {
  const lock = use(ObjectLockContext)
  const forced = useMemo(
    () => ({ ...lock, locked: forceLock || lock.locked, lockReason }),
    [lock, forceLock, lockReason],
  )
  return <ObjectLockScope value={forced}>{children}</ObjectLockScope>
}
