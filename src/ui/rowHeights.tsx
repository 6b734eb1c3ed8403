import {
  createContext,
  type ReactNode,
  type RefCallback,
  use,
  useCallback,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { invariant } from '../lib/invariant.ts'
import { useLatest } from '../lib/useLatest.ts'

/** Its place, or a key where rows can move. */
type RowName = number | string

interface RowMeasurerBag {
  measure: (row: { index: RowName; height: number }) => void
  getRowHeight: (index: RowName) => number
}

const RowMeasurerContext = createContext<RowMeasurerBag | undefined>(undefined)

export function useRowMeasurerContext() {
  const bag = use(RowMeasurerContext)
  invariant(bag, 'useRowMeasurerContext must be used within a RowMeasurerContext')
  return bag
}

interface RowMeasurerProps {
  /** For rows that have not been drawn yet. */
  estimatedRowHeight: number
  /** Heights have changed: a virtual list places its rows anew. */
  onResize?: () => void
  children: (bag: Pick<RowMeasurerBag, 'getRowHeight'>) => ReactNode
}

/** Knows the heights of rows that are as high as their text. */
export function RowMeasurer({ estimatedRowHeight, onResize, children }: RowMeasurerProps) {
  const [heights, setHeights] = useState<ReadonlyMap<RowName, number>>(new Map())
  const report = useLatest(onResize)
  // biome-ignore lint/correctness/useExhaustiveDependencies: it tells of every change of the heights
  useLayoutEffect(() => report.current?.(), [heights, report])
  const measure = useCallback<RowMeasurerBag['measure']>(
    ({ index, height }) => setHeights((old) => (old.get(index) === height ? old : new Map(old).set(index, height))),
    [],
  )
  const bag = useMemo(
    () => ({ measure, getRowHeight: (index: RowName) => heights.get(index) ?? estimatedRowHeight }),
    [measure, heights, estimatedRowHeight],
  )
  return <RowMeasurerContext value={bag}>{children(bag)}</RowMeasurerContext>
}

interface MeasuredRowProps {
  index: RowName
  children: (measured: { measureRef: RefCallback<HTMLElement> }) => ReactNode
}

export function MeasuredRow({ index, children }: MeasuredRowProps) {
  const { measure } = useRowMeasurerContext()
  const report = useCallback((height: number) => measure({ index, height }), [measure, index])
  return <HeightMeasurer onChange={report}>{children}</HeightMeasurer>
}

interface HeightMeasurerProps {
  onChange: (height: number) => void
  children: MeasuredRowProps['children']
}

/** Tells the height of the element that gets `measureRef`, at once and whenever it changes. */
export function HeightMeasurer({ onChange, children }: HeightMeasurerProps) {
  const measureRef = useCallback<RefCallback<HTMLElement>>(
    (element) => {
      if (!element) return
      const report = () => onChange(element.getBoundingClientRect().height)
      report()
      // Before the browser draws the row over the next one.
      const observer = new ResizeObserver(() => flushSync(report))
      observer.observe(element)
      return () => observer.disconnect()
    },
    [onChange],
  )
  return children({ measureRef })
}
