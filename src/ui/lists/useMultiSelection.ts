/** The selection of no item. An empty list means that all items are selected. */
export const NOTHING: readonly -1[] = [-1]

interface Selectable {
  id: number | string
}
type Selected<Item extends Selectable> = readonly (Item['id'] | -1)[]

interface Options<Item extends Selectable> {
  items: readonly Item[]
  selectedItem: Selected<Item>
  onChange: (selected: Selected<Item>) => void
}

/** Manages a selection that starts with all items, so that later items are selected, too. */
export function useMultiSelection<Item extends Selectable>({ items, selectedItem, onChange }: Options<Item>) {
  const isSelected = ({ id }: Item) => !selectedItem.length || selectedItem.includes(id)
  const isEverythingSelected = items.every(isSelected)
  const ids = items.map(({ id }) => id)
  return {
    isEverythingSelected,
    isSelected,
    toggleAll: () => onChange(isEverythingSelected ? NOTHING : ids),
    toggle: ({ id }: Item, checked: boolean) => {
      const others = (selectedItem.length || checked ? selectedItem : ids).filter((one) => one !== id && one !== -1)
      const next = checked ? [...others, id] : others
      onChange(next.length ? next : NOTHING)
    },
  }
}
