import { Chip, ChipList } from '../ui/look/Chip.tsx'
import css from './ChosenItems.module.css'

interface Props<Item> {
  items: readonly Item[]
  keyOf: (item: Item) => string | undefined
  labelOf: (item: Item) => string
  onRemove: (item: Item) => void
}

/** The chosen items of a picker with multiple choice, shown above its search field. */
export function ChosenItems<Item>({ items, keyOf, labelOf, onRemove }: Props<Item>) {
  if (!items.length) return null
  return (
    <div className={css.chosen}>
      <ChipList>
        {items.map((item) => (
          <Chip key={keyOf(item)} maxWidth={18} label={labelOf(item)} handleDelete={() => onRemove(item)} />
        ))}
      </ChipList>
    </div>
  )
}
