import { type ComponentType, createElement, type ReactNode, Suspense, use } from 'react'

/** A component whose code is loaded when it is first shown, or before that by `preload`. */
export function lazyImport<Name extends string, Props extends object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) {
  let loading: Promise<ComponentType<Props>> | undefined
  const loadOnce = () => {
    // What React itself notes on a promise that has arrived: `use` then answers without waiting.
    const arrived = (value: ComponentType<Props>) => Object.assign(loading!, { status: 'fulfilled', value }).value
    loading ??= load().then((module) => arrived(module[name]))
    return loading
  }
  // Not `lazy`: it waits even for code that is there, and whatever waits React holds back for 300 ms.
  const Lazy = (props: Props) => createElement(use(loadOnce()), props)
  return Object.assign(Lazy, {
    preload: () => loadOnce().then(ignore, ignore),
    /** After a failure: the next time that it is shown, the code is asked for again. */
    retry: () => {
      loading = undefined
    },
  })
}

/** A failure is told when the component is shown. */
const ignore = () => {}

/** The same for screens that people open all day: their code comes in an idle moment before. */
export const screenImport: typeof lazyImport = (load, name) => {
  const Screen = lazyImport(load, name)
  setTimeout(() => globalThis.requestIdleCallback?.(() => void Screen.preload()), HEAD_START)
  return Screen
}

/** In ms. Without it, the data of the first page would wait behind code that nobody has asked for yet. */
const HEAD_START = 2000

/** Shows the fallback until every piece below it has been loaded. */
export function Loadable<Props extends object>(Component: ComponentType<Props>, fallback: ReactNode = null) {
  return function LoadableComponent(props: Props) {
    return (
      <Suspense fallback={fallback}>
        <Component {...props} />
      </Suspense>
    )
  }
}
