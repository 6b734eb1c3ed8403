import { type MouseEvent, useLayoutEffect } from 'react'
import { isField, type Keeper, keepTyped } from '../fields/keepTyped.ts'

let typedSinceStart: Keeper | undefined

/**
 * For the click or the page load that opens a new form, which is drawn only after its code has loaded. `earlier` are the
 * keys that were pressed before.
 */
export function startTypingAhead(earlier?: readonly KeyboardEvent[]) {
  typedSinceStart = keepTyped({ earlier, others: [...document.forms] })
  return typedSinceStart
}

/**
 * For a link to a new form, which receives what the user types from the click on, unless it opens in a tab of its own.
 */
export function typeAheadOfLink({ ctrlKey, metaKey, shiftKey }: MouseEvent) {
  if (!ctrlKey && !metaKey && !shiftKey) startTypingAhead()
}

/**
 * While a new form is loading, keeps what the user types and then writes it into the field that gets the focus. A click
 * or Escape discards it. `before` is what the user has already typed for it elsewhere.
 */
export function useTypedAhead(isNew: boolean, before = '') {
  useLayoutEffect(() => {
    if (!isNew || isField(document.activeElement)) return
    const keeper = typedSinceStart?.signal.aborted === false ? typedSinceStart : keepTyped({ before })
    keeper.wait()
    typedSinceStart = undefined
    return keeper.end
  }, [isNew, before])
}
