import type { RefObject } from 'react'
import { useT } from '../i18n/texts.ts'
import { Chip, ChipList } from '../ui/look/Chip.tsx'
import text from '../ui/look/text.module.css'
import css from './ChosenItems.module.css'

interface Props<Item> {
  items: readonly Item[]
  keyOf: (item: Item) => string | undefined
  labelOf: (item: Item) => string
  onRemove: (item: Item) => void
  /** Receives the focus of the removed chip, because the user usually types the right name next. */
  searchField: RefObject<HTMLInputElement | null>
}

/** The chosen items of a picker with multiple choice, shown below its search field. */
export function ChosenItems<Item>({ items, keyOf, labelOf, onRemove, searchField }: Props<Item>) {
  const t = useT()
  return (
    <div className={css.chosen}>
      {items.length > 0 ? (
        <ChipList>
          {items.map((item) => (
            <Chip
              key={keyOf(item)}
              maxWidth={18}
              label={labelOf(item)}
              handleDelete={() => {
                onRemove(item)
                searchField.current?.focus()
              }}
            />
          ))}
        </ChipList>
      ) : (
        <div className={text.fine}>0 {t('COMMON.CHOSEN')}</div>
      )}
    </div>
  )
}
