import { type RefObject, useEffectEvent, useLayoutEffect } from 'react'

/** Calls back when an element changes its size, and once at first. */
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
