import { Activity, type ReactNode, Suspense, useEffect, useState } from 'react'
import { useFormContext } from 'react-hook-form'
import { useOpenEntryState } from '../../ui/fields/openEntry.ts'
import { useSpareMoment } from '../../ui/waiting/lazy.tsx'
import { MaskTabPanelContext, useMaskTabContext } from './MaskTabContext.tsx'
import css from './MaskTabs.module.css'

interface Props {
  value: string
  className?: string
  children: ReactNode
}

/**
 * The content of a tab. Hidden tabs are rendered when the browser is idle, one after another, so that they open
 * immediately, and keep their state. Their effects only run while they are visible, or while the form has an open entry.
 */
export function MaskTabPanel({ value, className = '', children }: Props) {
  const { id, value: chosen } = useMaskTabContext()
  const isActive = chosen === value
  const hasOpenEntry = !!useOpenEntryState()
  const [isRunning, setRunning] = useState(isActive)
  if (isActive !== isRunning && (isActive || !hasOpenEntry)) setRunning(isActive)
  const isPrepared = useSpareMoment()
  const rendering = useRendering(isActive, isPrepared)
  return (
    <MaskTabPanelContext value={value}>
      <Activity key={rendering ?? 'first'} mode={isRunning ? 'visible' : 'hidden'}>
        <div
          role="tabpanel"
          aria-labelledby={`${id}${value}`}
          hidden={!isActive}
          className={`${css.panel} ${className}`}
        >
          {/* Lazy content needs its own boundary: React fails if the hidden tab itself suspends. */}
          <Suspense>{(isPrepared || rendering) && children}</Suspense>
        </div>
      </Activity>
    </MaskTabPanelContext>
  )
}

/**
 * A key for an opened tab. It renders a prepared tab anew if the form has changed before the user opens it for the first
 * time: its fields would show the old values, because they only follow the form once their effects have run.
 */
function useRendering(isActive: boolean, isPrepared: boolean) {
  const subscribe = (useFormContext() as ReturnType<typeof useFormContext> | null)?.subscribe
  const [hasChanged, setChanged] = useState(false)
  const [rendering, setRendering] = useState(isActive ? 'first' : undefined)
  if (isActive && !rendering) setRendering(hasChanged ? 'second' : 'first')
  const isUnseen = isPrepared && !rendering
  useEffect(
    () =>
      isUnseen
        ? subscribe?.({ formState: { values: true, errors: true }, callback: () => setChanged(true) })
        : undefined,
    [isUnseen, subscribe],
  )
  return rendering
}
