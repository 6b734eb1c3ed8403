import { type ReactNode, useDeferredValue } from 'react'

/** What stands below the first screenful of a long tab. It is drawn right after it: nobody waits for what he cannot see. */
export const OutOfSight = ({ children }: { children: ReactNode }) => useDeferredValue(true, false) && children
