import {
  type ComponentType,
  createElement,
  type ReactNode,
  Suspense,
  startTransition,
  use,
  useEffect,
  useReducer,
} from 'react'
import { completeTexts } from '../../i18n/texts.ts'
import { inSpareMoment } from '../../lib/spareMoment.ts'
import { CenteredLoader } from './CenteredLoader.tsx'
import css from './lazy.module.css'
import { MissingPart } from './MissingPart.tsx'
import { isMissingCode } from './missingCode.ts'

/** A component whose code is loaded when it is first shown, or before that by `preload`. */
export function lazyImport<Name extends string, Props extends object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) {
  /** Null when the code could not be fetched. */
  type Loaded = ComponentType<Props> | null
  let loading: Promise<Loaded> | undefined
  let here: Loaded = null
  const loadOnce = () => {
    // What React itself notes on a promise that has arrived: `use` then answers without waiting.
    const arrived = (value: Loaded) => {
      here = value
      return Object.assign(loading!, { status: 'fulfilled', value }).value
    }
    const loadWhole = async () => {
      const module = await load()
      await completeTexts()
      return module[name]
    }
    loading ??= loadWhole().then(arrived, (error: unknown) => {
      if (isMissingCode(error)) return arrived(null)
      throw error
    })
    return loading
  }
  const forget = () => {
    loading = undefined
  }

  // Not `lazy`: it waits even for code that is there, and whatever waits React holds back for 300 ms.
  function Lazy(props: Props) {
    const [, drawAgain] = useReducer((times: number) => times + 1, 0)
    const Loaded = use(loadOnce())
    if (Loaded) return createElement(Loaded, props)
    const tryAgain = () => {
      forget()
      drawAgain()
    }
    return <MissingPart onTryAgain={tryAgain} />
  }
  // Whatever goes wrong is told when the component is shown. Nothing is answered when the code is there.
  const preload = () =>
    here
      ? undefined
      : loadOnce().then((Loaded) => {
          if (!Loaded) forget()
        }, ignore)
  /** The component itself with all that it says of itself, as soon as its code is there. */
  const loaded = (): object | null => here
  return Object.assign(Lazy, { preload, loaded })
}

const ignore = () => {}

/** The same for screens that people open all day: their code comes in an idle moment before. */
export const screenImport: typeof lazyImport = (load, name) => {
  const Screen = lazyImport(load, name)
  setTimeout(() => globalThis.requestIdleCallback?.(() => void Screen.preload()), HEAD_START)
  return Screen
}

/** In ms. Without it, the data of the first page would wait behind code that nobody has asked for yet. */
export const HEAD_START = 2000

/** False until the browser has nothing more urgent to do: what a page is opened for comes first. */
export function useSpareMoment(headStart = 0) {
  const [isTime, goOn] = useReducer(() => true, false)
  useEffect(() => inSpareMoment(() => startTransition(goOn), headStart), [headStart])
  return isTime
}

/** What may come a moment later than the page: its code and its data never stand beside those of the first screen. */
export function Later({ children }: { children: ReactNode }) {
  return useSpareMoment(HEAD_START) && <Suspense>{children}</Suspense>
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

/** A dialog whose code comes when it is opened. The second half of a double click meets neither it nor what lies below. */
export const lazyDialog = <Name extends string, Props extends object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) =>
  Loadable(
    lazyImport(load, name),
    <div className={css.cover}>
      <CenteredLoader />
    </div>,
  )
