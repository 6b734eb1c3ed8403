import { ChevronRight } from 'lucide-react'
import {
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  type SyntheticEvent,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from 'react'
import { flushSync } from 'react-dom'
import { invariant } from '../../lib/invariant.ts'
import { isLetter, isOfInputMethod } from '../../lib/keys.ts'
import { clamp } from '../../lib/numbers.ts'
import { Checkbox } from '../fields/Checkbox.tsx'
import { useFindByLetters, useWhenLoaded } from './listNavigation.ts'
import { NothingFound } from './NothingFound.tsx'
import css from './TreeView.module.css'

export interface TreeNode {
  /** Unique in the whole tree. */
  id: string
  label: ReactNode
  children?: TreeNode[] | null
}

export interface TreeHandle {
  /** Focuses the node that had the focus before, or else the chosen or first one. */
  focus: () => void
  /** Receives the keys of a search field: arrow down leads into the tree, Enter takes the first entry found. */
  onSearchKey: (event: KeyboardEvent<HTMLInputElement>) => void
  /** Chooses the node that the search has found. */
  takeFound: () => void
}

export interface TreeViewProps {
  data: TreeNode[]
  /** The text that the data was searched for. */
  search?: string
  /** Set while the data does not match `search` yet. */
  pending?: boolean
  /** Shows checkboxes. A branch summarises the state of its children. */
  multiple?: boolean
  /** With "leaf", a click on a branch only opens or closes it. */
  selectable?: 'all' | 'leaf'
  selected?: string[] | string
  /** Receives all selected ids with `multiple`, otherwise the clicked one. */
  onChange?: (selected: string[] | string) => void
  /** The open branches. Without it the tree manages them itself. */
  expanded?: string[]
  onNodeToggle?: (event: SyntheticEvent, expanded: string[]) => void
  'aria-label'?: string
  ref?: Ref<TreeHandle>
}

/** A tree to select from. The caller controls the selection. */
export function TreeView({
  data,
  search = '',
  pending = false,
  multiple = false,
  selectable = 'all',
  selected,
  onChange,
  expanded,
  onNodeToggle,
  'aria-label': label,
  ref,
}: TreeViewProps) {
  const [ownExpanded, setOwnExpanded] = useState<string[]>([])
  const open = useMemo(() => new Set(expanded ?? ownExpanded), [expanded, ownExpanded])
  const rows = useMemo(() => visibleRows(data, open), [data, open])
  const stateOf = useMemo(() => selectionStates(data, [selected ?? []].flat(), multiple), [data, selected, multiple])
  const [current, setCurrent] = useState<string>()
  const tree = useRef<HTMLDivElement>(null)

  const isFlat = !data.some(isBranch)
  const canSelect = (node: TreeNode) => selectable === 'all' || !isBranch(node)
  // Only one row is in the tab order: the last focused one, else the selected one, else the first.
  const stop = (
    rows.find(({ node }) => node.id === current) ??
    rows.find(({ node }) => stateOf(node.id).checked) ??
    rows[0]
  )?.node.id

  const expand = (event: SyntheticEvent, next: string[]) => {
    setOwnExpanded(next)
    onNodeToggle?.(event, next)
  }
  const toggle = (event: SyntheticEvent, { id }: TreeNode) =>
    expand(event, open.has(id) ? [...open].filter((other) => other !== id) : [...open, id])
  const { findByLetters, restart } = useFindByLetters()
  const choose = (event: SyntheticEvent, node: TreeNode) => {
    restart()
    setCurrent(node.id)
    if (!canSelect(node)) return toggle(event, node)
    const chosen = [selected ?? []].flat()
    const others = chosen.filter((id) => id !== node.id)
    onChange?.(multiple ? (others.length < chosen.length ? others : [...chosen, node.id]) : node.id)
  }
  const focus = (wanted: number) => {
    const index = clamp(wanted, 0, rows.length - 1)
    setCurrent(rows[index]?.node.id)
    const row = tree.current?.children[index]
    if (row instanceof HTMLElement) row.focus()
  }
  /** Moves to the next node whose label begins with the typed letters, also in closed branches. */
  const findTyped = (event: KeyboardEvent, from: TreeNode) => {
    const all = visibleRows(data)
    const names = all.map(({ node }) => (typeof node.label === 'string' ? node.label : ''))
    const { index } = findByLetters(
      event.key,
      names,
      all.findIndex(({ node }) => node === from),
    )
    const found = index === undefined ? undefined : all[index]
    if (!found) return false
    flushSync(() => {
      if (found.above.some((id) => !open.has(id))) expand(event, [...new Set([...open, ...found.above])])
      setCurrent(found.node.id)
    })
    focusStop()
    return true
  }
  const onKeyDown = (event: KeyboardEvent, { node, above }: Row, index: number) => {
    const isOpen = open.has(node.id)
    const actions: Partial<Record<string, () => void>> = {
      ArrowDown: () => focus(index + 1),
      ArrowUp: () => focus(index - 1),
      Home: () => focus(0),
      End: () => focus(rows.length - 1),
      ArrowRight: () => isBranch(node) && (isOpen ? focus(index + 1) : toggle(event, node)),
      ArrowLeft: () =>
        isBranch(node) && isOpen
          ? toggle(event, node)
          : above.length && focus(rows.findIndex((row) => row.node.id === above.at(-1))),
      Enter: () => choose(event, node),
      ' ': () => choose(event, node),
    }
    // A blank within typed words belongs to them.
    if ((isLetter(event) || event.key === ' ') && findTyped(event, node)) return event.preventDefault()
    const action = actions[event.key]
    if (!action) return
    event.preventDefault()
    action()
  }

  const found = search.trim() && !pending ? rows.find(({ node }) => !isBranch(node))?.node : undefined
  const [takeFound, takeNothing] = useWhenLoaded(pending, () => {
    const isChosen = found && [selected ?? []].flat().includes(found.id)
    if (found && !isChosen) onChange?.(multiple ? [...[selected ?? []].flat(), found.id] : found.id)
  })
  const focusStop = () => tree.current?.querySelector<HTMLElement>('[role=treeitem][tabindex="0"]')?.focus()
  useImperativeHandle(ref, () => ({
    focus: focusStop,
    takeFound,
    onSearchKey: (event) => {
      takeNothing()
      if (isOfInputMethod(event)) return
      if (event.key !== 'ArrowDown' && event.key !== 'Enter') return
      event.preventDefault()
      if (event.key === 'ArrowDown') return focusStop()
      takeFound()
      // The next letter begins a new search.
      event.currentTarget.select()
    },
  }))

  if (!pending && !data.length) return <NothingFound />
  return (
    <div ref={tree} role="tree" aria-label={label} aria-multiselectable={multiple}>
      {rows.map((row, index) => {
        const { node, above } = row
        const { checked, indeterminate } = stateOf(node.id)
        const hasBox = multiple && canSelect(node)
        return (
          <div
            key={node.id}
            role="treeitem"
            aria-level={above.length + 1}
            aria-expanded={isBranch(node) ? open.has(node.id) : undefined}
            aria-checked={hasBox ? (indeterminate ? 'mixed' : checked) : undefined}
            aria-selected={hasBox ? undefined : checked}
            tabIndex={node.id === stop ? 0 : -1}
            className={css.node}
            data-found={node === found || undefined}
            style={{ paddingLeft: 8 + above.length * 24 }}
            title={typeof node.label === 'string' ? node.label : undefined}
            onClick={(event) => choose(event, node)}
            onKeyDown={(event) => onKeyDown(event, row, index)}
          >
            {!isFlat && (
              <span
                className={css.toggle}
                onClick={(event) => {
                  if (!isBranch(node)) return
                  event.stopPropagation()
                  toggle(event, node)
                }}
              >
                {isBranch(node) && <ChevronRight size={16} aria-hidden />}
              </span>
            )}
            {hasBox && <Checkbox aria-hidden tabIndex={-1} readOnly checked={checked} indeterminate={indeterminate} />}
            <span className={css.label}>{node.label}</span>
          </div>
        )
      })}
    </div>
  )
}

interface Row {
  node: TreeNode
  /** The ids of the branches that contain the node. */
  above: string[]
}

/** A branch without children counts as a leaf. */
const isBranch = ({ children }: TreeNode) => !!children?.length

/** The nodes in open branches, or all nodes. */
const visibleRows = (nodes: TreeNode[], open?: Set<string>, above: string[] = []): Row[] =>
  nodes.flatMap((node) => [
    { node, above },
    ...(!open || open.has(node.id) ? visibleRows(node.children ?? [], open, [...above, node.id]) : []),
  ])

interface SelectionState {
  checked: boolean
  indeterminate: boolean
}

/** With checkboxes, a branch is checked if all its children are, and half checked if only some are. */
function selectionStates(data: TreeNode[], selected: string[], hasBoxes: boolean) {
  const chosen = new Set(selected)
  const states = new Map<string, SelectionState>()
  const compute = (node: TreeNode): SelectionState => {
    const children = node.children?.map(compute) ?? []
    const checked = chosen.has(node.id) || (hasBoxes && children.length > 0 && children.every((child) => child.checked))
    const state = { checked, indeterminate: !checked && children.some((child) => child.checked || child.indeterminate) }
    states.set(node.id, state)
    return state
  }
  data.forEach(compute)
  return (id: string) => {
    const state = states.get(id)
    invariant(state, `Node with id ${id} doesn't exist`)
    return state
  }
}
