import { type ComponentType, lazy, type ReactNode, Suspense, useState } from 'react'

/** A component whose code is loaded when it is first shown. */
export const lazyImport = <Name extends string, Props extends object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) => lazy(async () => ({ default: (await load())[name] }))

/**
 * The same for screens that people open all day: their code comes in an idle moment before. Once it is there, it is
 * drawn at once, while React holds back for 300 ms what a component of `lazyImport` shows first.
 */
export function screenImport<Name extends string, Props extends object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) {
  let loaded: ComponentType<Props> | undefined
  const fetch = async () => {
    loaded = (await load())[name]
    return { default: loaded }
  }
  const Late = lazy(fetch)
  // A failure shows when the screen is opened.
  globalThis.requestIdleCallback?.(() => void fetch().catch(() => {}))
  return function Screen(props: Props) {
    const [Component] = useState<ComponentType<Props>>(() => loaded ?? Late)
    return <Component {...props} />
  }
}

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
