import { useEffect, useReducer, useState } from 'react'
import { Subject } from 'rxjs'

interface SelectionModelOptions<Item> {
  multiple?: boolean
  /** Items with the same key count as the same choice. */
  keyFn: (item: Item) => unknown
  initialSelected?: readonly Item[]
}

/** The chosen item, or several in the order of their choice. */
class SelectionModel<Item> {
  readonly changes = new Subject<void>()
  private readonly selection = new Map<unknown, Item>()
  private readonly options: SelectionModelOptions<Item>

  constructor(options: SelectionModelOptions<Item>) {
    this.options = options
    this.select(...(options.initialSelected ?? []))
  }

  select(...items: Item[]) {
    for (const item of items) this.markSelected(item)
  }
  deselect(...items: Item[]) {
    for (const item of items) this.unmarkSelected(item)
  }
  isSelected(item: Item) {
    return this.selection.has(this.options.keyFn(item))
  }
  getLength() {
    return this.selection.size
  }
  isEmpty() {
    return this.selection.size === 0
  }
  /** Returns an array with `multiple`, otherwise the item or null. */
  getSelected(): Item[] | Item | null {
    const items = [...this.selection.values()]
    return this.options.multiple ? items : (items[0] ?? null)
  }
  setSelected(items: readonly Item[]) {
    this.clear()
    this.select(...items)
  }
  clear() {
    this.selection.clear()
    this.changes.next()
  }
  markSelected(item: Item) {
    if (!this.options.multiple) this.clear()
    this.selection.set(this.options.keyFn(item), item)
    this.changes.next()
  }
  unmarkSelected(item: Item) {
    this.selection.delete(this.options.keyFn(item))
    this.changes.next()
  }
}

/** A selection that renders the component on every change. It starts again when `initialSelected` changes. */
export function useSelectionModel<Item>(options: SelectionModelOptions<Item>) {
  const { initialSelected } = options
  const begin = () => ({ initialSelected, model: new SelectionModel(options) })
  const [current, setCurrent] = useState(begin)
  if (current.initialSelected !== initialSelected) setCurrent(begin())
  const { model } = current
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    const subscription = model.changes.subscribe(redraw)
    return () => subscription.unsubscribe()
  }, [model])
  return model
}
