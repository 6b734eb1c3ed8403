import { Fragment, type ReactNode, useMemo } from 'react'
import { useInputKeeper, useKeptInput } from './leaving.ts'

type Tasks = Readonly<Record<string, ReactNode>>
const PLACE = 'left behind'

/** Returns functions for what goes on after the user has left a screen, such as a change that waits for the server. */
export function useLeftBehind() {
  const { get, keep } = useInputKeeper<Tasks>(PLACE)
  return useMemo(
    () => ({
      add: (name: string, task: ReactNode) => keep({ ...get(), [name]: task }, false),
      remove: (name: string) => keep({ ...get(), [name]: undefined }, false),
    }),
    [get, keep],
  )
}

/** Renders these tasks, also after the user has switched to another tenant and back. */
export function LeftBehind() {
  const { input = {} } = useKeptInput<Tasks>(PLACE)
  return Object.entries(input).map(([name, task]) => <Fragment key={name}>{task}</Fragment>)
}
