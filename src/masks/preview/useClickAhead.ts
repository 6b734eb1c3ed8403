import { type PointerEvent, useEffect, useRef } from 'react'
import { notify } from '../../core/notify.ts'
import { t } from '../../i18n/texts.ts'
import { type Keeper, keepTyped } from '../../ui/fields/keepTyped.ts'
import { clickOn } from '../../ui/layers/clickBeneath.ts'

const CONTROLS = 'label, button, input, textarea, [contenteditable=true]'
const TARGETS = `${CONTROLS}, [tabindex]`

/** The last click on a preview that still showed the previous record. */
let clicked: { name: string; isControl: boolean; x: number; y: number; typed: Keeper } | undefined

/**
 * While the preview is inert, because it still shows the previous record, keeps a click on a field and what the user types
 * after it. The same field of the next record receives both.
 */
export function useClickAhead(isOld = false) {
  const preview = useRef<HTMLElement>(null)
  useEffect(() => {
    // The form of the record must be ready.
    if (!isOld && clicked) setTimeout(() => preview.current && enter(preview.current))
  }, [isOld])
  const onPointerDown = ({ currentTarget, clientX: x, clientY: y }: PointerEvent<HTMLElement>) => {
    // The last one is the innermost: the table around a button can have the focus, too.
    const field = [...currentTarget.querySelectorAll(`[inert] :is(${TARGETS})`)].findLast((one) => {
      const { left, right, top, bottom } = one.getBoundingClientRect()
      return left <= x && x < right && top <= y && y < bottom
    })
    if (!field) return
    clicked = { name: nameOf(field), isControl: field.matches(CONTROLS), x, y, typed: keepTyped() }
  }
  return { ref: preview, onPointerDown: isOld ? onPointerDown : undefined }
}

function enter(preview: HTMLElement) {
  if (!clicked) return
  const { name, isControl, x, y, typed } = clicked
  clicked = undefined
  // The user has clicked elsewhere in the meantime.
  if (typed.signal.aborted) return
  const field = [...preview.querySelectorAll<HTMLElement>(TARGETS)].find((one) => nameOf(one) === name)
  if (!field) {
    const words = typed.take()
    // For example, the selected checklist does not have this item.
    if (isControl) notify({ text: [t('MASK.NOT_IN_THIS_RECORD', { name }), words].filter(Boolean).join(' | ') })
    return
  }
  // Waits for a field with the focus, because the picker of a short list has no search field.
  document.addEventListener('focusin', () => setTimeout(typed.write), { signal: typed.signal })
  clickOn(field, x, y)
}

const nameOf = (element: Element) => {
  const { name, labels } = element as HTMLInputElement
  return name || labels?.[0]?.textContent || element.getAttribute('aria-label') || element.textContent
}
