import { useLayoutEffect } from 'react'
import { isField, type Keeper, keepTyped } from '../fields/keepTyped.ts'

let typedSinceClick: Keeper | undefined

/** For the click that opens a new form: the page draws it only after its code has loaded. */
export function startTypingAhead() {
  typedSinceClick = keepTyped({})
}

/**
 * While a new form is loading, keeps what the user types and then writes it into the field that gets the focus. A click
 * or Escape discards it. `before` is what the user has already typed for it elsewhere.
 */
export function useTypedAhead(isNew: boolean, before = '') {
  useLayoutEffect(() => {
    if (!isNew || isField(document.activeElement)) return
    const { end } = typedSinceClick?.signal.aborted === false ? typedSinceClick : keepTyped({ before })
    typedSinceClick = undefined
    return end
  }, [isNew, before])
}
