import ClickAwayListener from '@mui/material/ClickAwayListener'
import Popper, { type PopperProps } from '@mui/material/Popper'
import { type ReactNode, type RefObject, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { useIsScreenFrom } from '../../lib/dom.ts'
import button from '../buttons/button.module.css'
import { stopClickBeneath } from '../layers/clickBeneath.ts'
import { Layer } from '../layers/layers.tsx'
import { useResizeObserver } from '../look/useResizeObserver.ts'
import css from './PickerDropdown.module.css'

interface Props {
  open: boolean
  /** The field above the panel. */
  anchorEl: HTMLElement | null
  onHide?: () => void
  children: ReactNode
}

/** A phone in landscape has no room for a calendar below or above the field. There, it may cover the field. */
const modifiersFor = (foot: number) => [
  { name: 'preventOverflow', options: { altAxis: true } },
  { name: 'flip', options: { padding: { bottom: foot } } },
]

/** The height from the main button below the field to the end of the page. The panel must not cover this button. */
function footBelow(field: HTMLElement | null) {
  const main = field?.closest('[role=dialog]')?.querySelector(`.${button.primary}`)
  const top = main?.getBoundingClientRect().top ?? 0
  return field && top > field.getBoundingClientRect().bottom ? window.innerHeight - top : 0
}

function isOver(panel: HTMLElement, field: HTMLElement) {
  const [above, below] = [panel.getBoundingClientRect(), field.getBoundingClientRect()]
  return above.top < below.bottom && above.bottom > below.top
}

/**
 * Calls back when the user has scrolled an element out of sight. Not at once, because the page also scrolls when the
 * keyboard opens.
 */
function useOutOfSight(element: Element | null, callback: () => void) {
  const report = useEffectEvent(callback)
  useEffect(() => {
    if (!element) return
    let timer: ReturnType<typeof setTimeout> | undefined
    const observer = new IntersectionObserver(([entry]) => {
      clearTimeout(timer)
      if (!entry!.isIntersecting) timer = setTimeout(report, 300)
    })
    observer.observe(element)
    return () => {
      clearTimeout(timer)
      observer.disconnect()
    }
  }, [element])
}

/** A panel below a field. The focus stays in the field, so that the user can continue typing. */
export function PickerDropdown({ open, anchorEl, onHide, children }: Props) {
  const popper: Extract<PopperProps['popperRef'], RefObject<unknown>> = useRef(null)
  const [panel, setPanel] = useState<HTMLElement | null>(null)
  const isPhone = !useIsScreenFrom('md')
  const [foot, setFoot] = useState(0)
  const modifiers = useMemo(() => modifiersFor(foot), [foot])
  const place = async () => {
    if (isPhone) setFoot(footBelow(anchorEl))
    await popper.current?.update()
    // In the middle of a phone, a field has no room for the panel on either side. At the top it has.
    if (isPhone && anchorEl && panel && isOver(panel, anchorEl)) anchorEl.scrollIntoView({ block: 'start' })
  }
  // The calendar may still be loading when the panel opens.
  useResizeObserver(panel, () => void place())
  const leave = () => {
    // The surrounding form would not notice that the focus leaves: React tells nothing about elements that it removes.
    const focused = document.activeElement
    if (focused instanceof HTMLElement && panel?.contains(focused)) focused.blur()
    onHide?.()
  }
  // The panel would cover the head of the form, and take the next tap.
  useOutOfSight(open ? anchorEl : null, leave)
  // The keyboard opens later than the panel.
  useResizeObserver(panel && document.documentElement, () => void place())
  return (
    <Popper
      popperRef={popper}
      open={open && !!anchorEl}
      anchorEl={anchorEl}
      placement="bottom-start"
      modifiers={modifiers}
      className={css.layer}
    >
      <Layer leave={leave} />
      <ClickAwayListener
        // Not `onClick`: fields stop the clicks inside them, and the listener would take the next click for the missed
        // one.
        mouseEvent="onMouseUp"
        // Ignores touch events and uses the mouse events that follow a tap. By then, a field in the panel has lost the
        // focus and reported its change.
        touchEvent={false}
        onClickAway={({ target }) => {
          if (!(target instanceof Element) || anchorEl?.contains(target)) return
          onHide?.()
          stopClickBeneath(target)
        }}
      >
        <div ref={setPanel} className={css.panel}>
          {children}
        </div>
      </ClickAwayListener>
    </Popper>
  )
}
