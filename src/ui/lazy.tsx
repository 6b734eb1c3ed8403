import { type ComponentType, lazy, type ReactNode, Suspense } from 'react'

/** A component whose code is loaded when it is first shown. */
export const lazyImport = <Name extends string, Props extends object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) => lazy(async () => ({ default: (await load())[name] }))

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
