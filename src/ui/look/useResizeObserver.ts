import { type RefObject, useEffectEvent, useLayoutEffect } from 'react'

/** Calls back when the size of an element changes, and once at the start. */
export function useResizeObserver<E extends Element>(
  target: RefObject<E | null> | E | null | undefined,
  callback: (entry: ResizeObserverEntry, observer: ResizeObserver) => void,
) {
  const report = useEffectEvent(callback)
  useLayoutEffect(() => {
    const element = target instanceof Element ? target : target?.current
    if (!element) return
    const observer = new ResizeObserver(([entry]) => entry && report(entry, observer))
    observer.observe(element)
    return () => observer.disconnect()
  }, [target])
}
