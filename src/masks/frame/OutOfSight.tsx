import { type ReactNode, useDeferredValue } from 'react'

interface Props {
  /** False at first: it is drawn like everything else. */
  when?: boolean
  children: ReactNode
}

/** What is folded away or stands far down on a tab. It is drawn right after the rest: people begin to read at the top. */
export const OutOfSight = ({ when = true, children }: Props) => useDeferredValue(true, !when) && children
