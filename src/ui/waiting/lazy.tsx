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
import { useBackOnline } from '../../lib/useBackOnline.ts'
import css from './lazy.module.css'
import { MissingPart } from './MissingPart.tsx'
import { isMissingCode } from './missingCode.ts'
import { Spinner } from './Spinner.tsx'

/**
 * Creates a component whose code loads when it is first shown, or earlier with `preload`. `Missing` is shown if the code
 * could not be loaded.
 */
export function lazyImport<Name extends string, Props extends object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
  Missing: ComponentType<{ onTryAgain: () => void }> = MissingPart,
) {
  /** Null if the code could not be loaded. */
  type Loaded = ComponentType<Props> | null
  let loading: Promise<Loaded> | undefined
  let here: Loaded = null
  const loadOnce = () => {
    // React's own marks of a resolved promise: `use` then returns the value without suspending.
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
  const open = () => {
    opened = loadOnce()
    return loadOnce()
  }
  const forget = () => {
    loading = undefined
  }

  // React's `lazy` suspends even if the code has already loaded, and React delays suspended content by 300 ms.
  function Lazy(props: Props) {
    const [times, drawAgain] = useReducer((times: number) => times + 1, 0)
    const Loaded = use(open())
    if (Loaded) return createElement(Loaded, props)
    const tryAgain = () => {
      forget()
      drawAgain()
    }
    // The key lets each failure decide anew whether to reload the page.
    return <Missing key={times} onTryAgain={tryAgain} />
  }
  // Errors are shown when the component is rendered. Returns undefined if the code has already loaded.
  const preload = () =>
    here
      ? undefined
      : loadOnce().then((Loaded) => {
          if (!Loaded) forget()
        }, ignore)
  /** The component with its static properties, as soon as its code has loaded. */
  const loaded = (): object | null => here
  return Object.assign(Lazy, { preload, loaded })
}

/** For components without room for a message, such as those in the header. */
export function MissingUnseen({ onTryAgain }: { onTryAgain: () => void }) {
  useBackOnline(onTryAgain)
  return null
}

const ignore = () => {}

/** The last component that the user has opened. */
let opened: Promise<unknown> = Promise.resolve()
let inAdvance: Promise<unknown> = Promise.resolve()

/**
 * Loads code when the browser is idle, one part after another: on a slow line, the screen that the user opens next would
 * have to share it with all of them.
 */
export function loadInAdvance(load: () => Promise<void> | undefined) {
  inAdvance = inAdvance.then(async () => {
    await opened.catch(ignore)
    await new Promise<void>((resolve) => void inSpareMoment(resolve))
    await load()
  })
}

/** For screens that users open all day: loads their code in advance. */
export const screenImport: typeof lazyImport = (load, name) => {
  const Screen = lazyImport(load, name)
  setTimeout(() => loadInAdvance(Screen.preload), HEAD_START)
  return Screen
}

/** In ms. Without this delay, the code would slow down the requests of the first page. */
export const HEAD_START = 2000

/** False until the browser is idle, so that the main content of a page comes first. */
export function useSpareMoment(headStart = 0) {
  const [isTime, goOn] = useReducer(() => true, false)
  useEffect(() => inSpareMoment(() => startTransition(goOn), headStart), [headStart])
  return isTime
}

/** Renders less important parts after the page, so that their code and requests do not slow down the first screen. */
export function Later({ children }: { children: ReactNode }) {
  return useSpareMoment(HEAD_START) && <Suspense>{children}</Suspense>
}

/** Shows the fallback until all components below it have loaded. */
export function Loadable<Props extends object>(Component: ComponentType<Props>, fallback: ReactNode = null) {
  return function LoadableComponent(props: Props) {
    return (
      <Suspense fallback={fallback}>
        <Component {...props} />
      </Suspense>
    )
  }
}

/**
 * A dialog whose code loads when it opens. Meanwhile a transparent cover catches the second click of a double click.
 */
export const lazyDialog = <Name extends string, Props extends object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) =>
  Loadable(
    lazyImport(load, name),
    <div className={css.cover}>
      <Spinner />
    </div>,
  )
