import { flushSync } from 'react-dom'
import { TEXT_FIELDS, tabStops } from '../../lib/dom.ts'
import { isPasting } from '../../lib/keys.ts'

/** In ms. If no field has the focus by then, the form does not open or has no field for text. */
const PATIENCE = 10_000

/** The keys that are kept with the text, each as the character that stands for it. */
const KEYS: Record<string, string | undefined> = { Tab: '\t', Enter: '\n' }
const nameOf = (character: string) => Object.keys(KEYS).find((key) => KEYS[key] === character) ?? character

const isText = (element: Element | null) => !!element?.matches(TEXT_FIELDS)
/** A form can begin with a picker, whose search field is outside of it. */
export const isField = (element: Element | null) =>
  isText(element) || (!!element?.closest('form') && element.ariaBusy !== 'true')

/** A question has opened before the form or instead of it. Tab then leads to its buttons. */
function isAtButtons() {
  const view = document.activeElement?.closest('[role=dialog]') ?? null
  return tabStops(view).length > 0 && !view?.querySelector('[role=progressbar]')
}

interface Options {
  before?: string
  /** The user is already in the field that is loading, so Tab leaves it. */
  isInField?: boolean
  earlier?: readonly KeyboardEvent[]
  /** The forms that were open before. Their buttons do not receive the text. */
  others?: readonly HTMLFormElement[]
}

/**
 * Keeps what the user types until a field for text has the focus, or until `write`. Tab and Enter are kept, too, so that
 * what follows them reaches the next fields. `earlier` are keys that were pressed before this code had loaded.
 */
export function keepTyped({ before = '', isInField = false, earlier = [], others = [] }: Options = {}): Keeper {
  // Only the newest place receives the text: a form can contain an editor that is still loading.
  let typed = (keeper?.signal.aborted === false ? keeper.take() : '') + before
  const waiting = new AbortController()
  // The clicked button can be in a form, too. It can have the focus until the new form appears.
  const isAwaited = (element: Element | null) =>
    isText(element) || (isField(element) && !others.includes(element!.closest('form')!))
  const end = () => {
    clearTimeout(timer)
    waiting.abort()
  }
  /** Stops and returns the typed text, for a place that the user leaves before its field has loaded. */
  const take = () => {
    end()
    const rest = typed
    typed = ''
    return rest
  }
  let timer = setTimeout(end, PATIENCE)
  const wait = () => {
    clearTimeout(timer)
    timer = setTimeout(end, PATIENCE)
  }
  const options = { capture: true, signal: waiting.signal }
  const onKeyDown = (event: KeyboardEvent) => {
    const { key, ctrlKey, metaKey, altKey, shiftKey } = event
    if (key === 'Escape' || (key === 'Tab' && isAtButtons())) return end()
    // "@" needs AltGr on German keyboards. A blank or Enter before any text presses the focused button.
    if (/^(Shift|Control|Alt|AltGraph|CapsLock|Dead)$/.test(key) || (/^( |Enter)$/.test(key) && !typed)) return
    if (isPasting(event)) return
    const isRemoving = key === 'Backspace'
    const isShortcut = (ctrlKey || metaKey || altKey) && !event.getModifierState('AltGraph')
    const isTyped = (isRemoving || key.length === 1) && !isShortcut
    if (!isTyped && typed && isAwaited(document.activeElement)) {
      // The field already has the focus, so it receives the text now, and then this key.
      write()
      event.stopPropagation()
      if (!document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', event))) event.preventDefault()
      return
    }
    const isKept = key in KEYS && !isShortcut && !shiftKey && !(isInField && key === 'Tab')
    if (!isTyped && !isKept) return
    event.preventDefault()
    event.stopPropagation()
    typed = isRemoving ? typed.slice(0, -1) : typed + (KEYS[key] ?? key)
  }
  /** Characters without a key of their own, such as "é", arrive like this as soon as a field has the focus. */
  const onInput = (event: InputEvent) => {
    if (event.inputType !== 'insertText') return
    event.preventDefault()
    typed += event.data ?? ''
  }
  const onPaste = (event: ClipboardEvent) => {
    event.preventDefault()
    event.stopPropagation()
    typed += (event.clipboardData?.getData('text') ?? '').trim().replace(/\s+/g, ' ')
  }
  const write = () => {
    if (waiting.signal.aborted) return
    end()
    // Key by key, as some fields read them: a picker opens its search field with the first one, a duration reads "1:45".
    // Tab can lead to an editor that is still loading, which takes the rest.
    while (typed) {
      const [key = ''] = typed
      typed = typed.slice(key.length)
      const isUnused = press(nameOf(key))
      if (isUnused && key === KEYS.Tab) goOn()
      else if (isUnused && isText(document.activeElement)) document.execCommand('insertText', false, key)
    }
  }
  earlier.forEach(onKeyDown)
  document.addEventListener('keydown', onKeyDown, options)
  document.addEventListener('beforeinput', onInput, options)
  document.addEventListener('paste', onPaste, options)
  // Writes after the event, because some fields first select their text when they get the focus.
  document.addEventListener('focusin', ({ target }) => isAwaited(target as Element) && setTimeout(write), options)
  document.addEventListener('pointerdown', end, options)
  keeper = { write, take, end, wait, signal: waiting.signal }
  return keeper
}

export interface Keeper {
  write: () => void
  take: () => string
  end: () => void
  /** Restarts the time limit, because the form has begun to load. */
  wait: () => void
  signal: AbortSignal
}
let keeper: Keeper | undefined

const press = (key: string) =>
  flushSync(() =>
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })),
  )

/** The browser moves on only after a real Tab. */
function goOn() {
  const field = document.activeElement as HTMLElement | null
  const stops = tabStops(field?.closest('form') ?? null).filter((stop) => stop.checkVisibility())
  const next = stops[stops.indexOf(field!) + 1]
  if (next) next.focus()
  else field?.blur()
}
