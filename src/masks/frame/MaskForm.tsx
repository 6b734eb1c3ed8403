import {
  type ComponentProps,
  type FormEvent,
  type KeyboardEvent,
  type RefObject,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react'
import { notifyOnce } from '../../core/notify.ts'
import { hasTouchScreen, TEXT_FIELDS, useIsUpright } from '../../lib/dom.ts'
import { isCtrlEnter } from '../../lib/keys.ts'
import { openByTyping, storeText } from '../../ui/fields/fieldEntry.ts'
import { type OpenEntries, OpenEntriesContext } from '../../ui/fields/openEntry.ts'
import { useMask } from '../mask.tsx'
import css from './MaskForm.module.css'
import { SUBMIT_KEYS } from './MaskSaveButton.tsx'
import { useKeptFocus } from './useKeptFocus.ts'

interface Props extends Omit<ComponentProps<'form'>, 'onSubmit'> {
  /** Receives the texts of the fields that are no values. The caller settles them before it saves. */
  openEntries: OpenEntries
  onSubmit: (event: FormEvent<HTMLFormElement>) => unknown
  /** Enter does not submit a new record, because most of its fields are still empty. */
  isNew?: boolean
}

/** Ctrl+Enter saves or sends from any field, including texts with several lines. */
function submitWithKeys(event: KeyboardEvent<HTMLFormElement>) {
  const { target, currentTarget } = event
  // Dialogs that a field has opened are not part of the form, and a comment has its own send button.
  if (!isCtrlEnter(event) || !currentTarget.contains(target as Node)) return
  if ((target as Element).closest('[data-sends-itself]')) return
  event.preventDefault()
  event.stopPropagation()
  storeText(target)
  submit(currentTarget)
}

function submit(form: HTMLFormElement) {
  // The button is enabled with the next render.
  setTimeout(() => {
    const button = form.querySelector<HTMLButtonElement>(`[aria-keyshortcuts="${SUBMIT_KEYS}"]`)
    const { reason } = button?.dataset ?? {}
    if (button?.disabled && reason) notifyOnce({ text: reason, variant: 'info' })
    else button?.click()
  })
}

/** After a click beside the fields, the dialog around the form has the focus. Its Ctrl+Enter belongs to the form. */
function useKeysOfDialog(element: RefObject<HTMLFormElement | null>) {
  useEffect(() => {
    const form = element.current
    const dialog = form?.closest<HTMLElement>('[role=dialog]')
    if (!form || !dialog) return
    const take = (event: globalThis.KeyboardEvent) => {
      if (isCtrlEnter(event) && event.target === dialog && dialog.querySelector('form') === form) submit(form)
    }
    dialog.addEventListener('keydown', take)
    return () => dialog.removeEventListener('keydown', take)
  }, [element])
}

/**
 * Returns the focus to the last text if the user types on a button. They have pressed Tab to indent a line, which has moved
 * the focus, and the next blank would press the button.
 */
function typeInLastText(event: KeyboardEvent, field: HTMLElement | null) {
  const isOnButton = event.target instanceof HTMLButtonElement && document.activeElement === event.target
  if (isOnButton && field?.matches('textarea, [contenteditable=true]')) openByTyping(event, () => field.focus())
}

/** A nested form submits only itself. */
export function MaskForm({ openEntries, onSubmit, isNew = false, className = '', ref, ...props }: Props) {
  const { entity } = useMask()
  const form = useRef<HTMLFormElement>(null)
  useImperativeHandle(ref, () => form.current!, [])
  useKeysOfDialog(form)
  const lastField = useRef<HTMLElement>(null)
  return (
    <OpenEntriesContext value={openEntries}>
      <form
        ref={form}
        noValidate
        data-testid={`maskForm maskForm-${entity}`}
        {...props}
        className={`${css.form} ${className}`}
        {...useKeptFocus()}
        onFocus={({ target }) => {
          if (!target.matches('button')) lastField.current = target
        }}
        onKeyDownCapture={submitWithKeys}
        onKeyDown={(event) => {
          typeInLastText(event, lastField.current)
          // Enter submits the form while a field has the focus, so the text of the field must be stored before.
          const { key, target, currentTarget } = event
          if (
            key !== 'Enter' ||
            event.defaultPrevented ||
            !(target instanceof HTMLInputElement) ||
            target.form !== currentTarget
          )
            return
          storeText(target)
          // On phones, this key puts the keyboard away.
          const isPhone = hasTouchScreen()
          if (isPhone) target.blur()
          if (isNew || isPhone) event.preventDefault()
        }}
        onSubmit={(event) => {
          event.preventDefault()
          event.stopPropagation()
          onSubmit(event)
        }}
      />
    </OpenEntriesContext>
  )
}

/** Contains the tabs of a form. */
export function MaskScrollArea(props: ComponentProps<'div'>) {
  const { entity } = useMask()
  return <div id="settingsWrapper" data-testid={`settingsWrapper-${entity}`} {...props} className={css.area} />
}

/** The scrolling content of a tab. */
export function MaskPanel({ className = '', ...props }: ComponentProps<'div'>) {
  const panel = useRef<HTMLDivElement>(null)
  usePlaceAfterTurning(panel)
  return <div {...props} ref={panel} className={`${css.panel} ${className}`} />
}

/** In landscape the whole form scrolls. After turning the phone, the user sees the same fields as before. */
function usePlaceAfterTurning(element: RefObject<HTMLDivElement | null>) {
  const isUpright = useIsUpright()
  const wasUpright = useRef(isUpright)
  /** The part of the panel above the middle of the screen, from 0 to 1. */
  const above = useRef(0)
  useLayoutEffect(() => {
    const panel = element.current!
    const area = isUpright ? panel : panel.closest('form')
    if (!area) return
    // The head and the tabs are above the panel.
    const start = isUpright ? 0 : panel.getBoundingClientRect().top - area.getBoundingClientRect().top + area.scrollTop
    const middle = () => area.clientHeight / 2 - start
    const hasTurned = wasUpright.current !== isUpright
    wasUpright.current = isUpright
    const focused = document.activeElement
    // The text that the user is writing stays in sight by itself.
    const isWriting = panel.contains(focused) && focused?.matches(TEXT_FIELDS)
    if (hasTurned && above.current && !isWriting) area.scrollTo({ top: above.current * panel.scrollHeight - middle() })
    const note = () => {
      above.current = (area.scrollTop + middle()) / panel.scrollHeight
    }
    area.addEventListener('scroll', note, { passive: true })
    return () => area.removeEventListener('scroll', note)
  }, [element, isUpright])
}
