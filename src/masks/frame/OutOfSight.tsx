import { type ReactNode, useDeferredValue } from 'react'

interface Props {
  /** False renders the content immediately. */
  when?: boolean
  children: ReactNode
}

/**
 * For collapsed content and the lower part of a long tab. It is rendered after the rest, so that the visible part
 * appears sooner.
 */
export const OutOfSight = ({ when = true, children }: Props) => useDeferredValue(true, !when) && children
