import { type ReactNode, useEffect, useRef } from 'react'
import { useIsUpright } from '../../lib/dom.ts'
import { TabList } from '../../ui/look/TabRow.tsx'
import { useMaskTabContext } from './MaskTabContext.tsx'
import css from './MaskTabs.module.css'

/** The tab bar for `MaskTab`s. It scrolls sideways if they do not fit. */
export function MaskTabs({ children }: { children: ReactNode }) {
  const { value } = useMaskTabContext()
  const row = useRef<HTMLDivElement>(null)
  const isUpright = useIsUpright()
  // biome-ignore lint/correctness/useExhaustiveDependencies: a turned phone has room for other tabs
  useEffect(() => {
    // In the next frame, when the layout is calculated anyway.
    const frame = requestAnimationFrame(() => row.current && value && showChosen(row.current))
    return () => cancelAnimationFrame(frame)
  }, [value, isUpright])
  return (
    <div className={css.bar}>
      <TabList ref={row} className={css.tabs}>
        {children}
      </TabList>
    </div>
  )
}

function showChosen(row: HTMLElement) {
  const tab = row.querySelector('[aria-selected=true]')?.getBoundingClientRect()
  const { left, right } = row.getBoundingClientRect()
  if (tab) row.scrollLeft += Math.min(0, tab.left - left - MARGIN) + Math.max(0, tab.right - right + MARGIN)
}

/** In pixels. Keeps the chosen tab clear of the fading edge. */
const MARGIN = 56
