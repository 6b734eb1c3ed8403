import { type KeyboardEvent as KeyEvent, use, useEffect, useEffectEvent, useRef } from 'react'
import { useT } from '../i18n/texts.ts'
import { isLetter } from '../lib/keys.ts'
import { ClosePickerContext, ConfirmedSearchContext, useTakeTyped } from './PickerPopover.tsx'

interface Options {
  /** Whether the nodes are loaded. Keys that were pressed earlier are repeated afterwards. */
  isLoaded: boolean
  hasFailed: boolean
}

/**
 * Lets the user choose a node of a tree by typing its name. Tab and a click elsewhere choose it, as Enter does. A text that
 * names no node, or only a branch, stays marked in the field. Put the returned props on an element around the tree.
 */
export function useTypedNode({ isLoaded, hasFailed }: Options) {
  const t = useT()
  const container = useRef<HTMLDivElement>(null)
  /** The letters since the last other key, and whether that key has led to a node. Undefined if nothing was typed. */
  const typed = useRef<{ text: string; isFound: boolean }>(undefined)
  const closePicker = use(ClosePickerContext)
  const confirmedSearch = use(ConfirmedSearchContext)

  const currentNode = () => container.current?.querySelector<HTMLElement>('[role=treeitem][tabindex="0"]')
  const findMeant = () => {
    const { text = '', isFound } = typed.current ?? {}
    const node = currentNode()
    // After a pause, the tree takes the next letters for another name.
    return isFound || node?.title.toLowerCase().startsWith(text.toLowerCase()) ? node : undefined
  }
  /** Returns whether there was something to take. */
  const take = () => {
    if (!typed.current) return false
    const { text } = typed.current
    const node = findMeant()
    if (!isLoaded) confirmedSearch?.confirm(text)
    else if (!node) confirmedSearch?.fail(text, t('PICKER.NO_RESULTS_FOUND'))
    else if (node.matches('[aria-expanded]')) confirmedSearch?.fail(node.title, t('ERROR.INVALID_VALUE'))
    else if (node.matches('[aria-selected=true]')) closePicker()
    else node.click()
    return true
  }
  useTakeTyped((how) => how === 'elsewhere' && take())

  const repeatKeys = useEffectEvent(() => {
    const { text = '' } = typed.current ?? {}
    if (currentNode()) typed.current = undefined
    for (const key of text)
      currentNode()?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
    if (confirmedSearch?.isHidden) take()
  })
  useEffect(() => {
    // Runs after this effect, because a key makes the tree render immediately.
    if (isLoaded) queueMicrotask(() => repeatKeys())
  }, [isLoaded])
  const giveUp = useEffectEvent(() => {
    if (confirmedSearch?.isHidden) confirmedSearch.fail(typed.current?.text ?? '', t('LISTS_PAGES.FAILED'))
  })
  useEffect(() => {
    if (hasFailed) giveUp()
  }, [hasFailed])

  return {
    ref: container,
    onKeyDownCapture: (event: KeyEvent) => {
      const isLeaving = event.key === 'Tab'
      if (isLeaving) take()
      // The tree would choose its current node, although the user has typed another name.
      if (!typed.current || findMeant() || (event.key !== 'Enter' && event.key !== ' ')) return
      if (event.key === 'Enter') take()
      else typed.current.text += ' '
      event.preventDefault()
      event.stopPropagation()
    },
    onKeyDown: (event: KeyEvent) => {
      const { text = '' } = typed.current ?? {}
      const isFound = event.defaultPrevented
      if (isLetter(event) || (event.key === ' ' && text)) typed.current = { text: text + event.key, isFound }
      else if (event.key === 'Backspace')
        typed.current = text.length > 1 ? { text: text.slice(0, -1), isFound } : undefined
      else if (isFound && typed.current) typed.current = { text: '', isFound }
    },
    onClick: () => {
      typed.current = undefined
    },
  }
}
