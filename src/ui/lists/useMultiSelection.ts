/** In place of the ids of all items; and the only id while none is chosen. */
export const EVERYTHING: readonly never[] = []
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

/** Which of some items are chosen. To begin with, all are; so what is added later is chosen too. */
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
