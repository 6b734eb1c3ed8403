import { Star, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { hasTouchScreen } from '../lib/dom.ts'
import { Checkbox } from '../ui/fields/Checkbox.tsx'
import { type FavoriteRecord, useFavorite } from './FavoriteButton.tsx'
import css from './ListPickerRow.module.css'

interface Props {
  id: string
  /** Whether the arrow keys have reached this row. */
  isActive: boolean
  isChosen: boolean
  isDisabled: boolean
  withCheckbox: boolean
  /** Shows a cross on the chosen row, which a click clears. */
  withDeselect: boolean
  /** The number of rows with this value. */
  count?: number
  /** The record, if it can be marked as a favourite. */
  favorite?: FavoriteRecord
  onPoint: () => void
  /** `clears` tells whether the click clears the chosen row. Otherwise the list decides. */
  onChoose: (clears?: boolean) => void
  children: ReactNode
}

export function ListPickerRow({
  id,
  isActive,
  isChosen,
  isDisabled,
  withCheckbox,
  withDeselect,
  count,
  favorite,
  onPoint,
  onChoose,
  children,
}: Props) {
  return (
    <div
      id={id}
      role="option"
      aria-selected={isChosen}
      aria-disabled={isDisabled || undefined}
      className={css.option}
      data-active={isActive ? '' : undefined}
      onPointerMove={onPoint}
      onClick={({ target }) => {
        if (isDisabled) return
        const isCross = !!(target as Element).closest('[data-deselect]')
        // On phones, people tap the chosen row to keep it.
        onChoose(isCross || (hasTouchScreen() && withDeselect ? false : undefined))
      }}
    >
      {withCheckbox && <Checkbox inert readOnly checked={isChosen} />}
      <span className={css.content}>{children}</span>
      {count !== undefined && <span className={css.count}>({count})</span>}
      {isChosen && withDeselect && (
        <span data-deselect className={css.deselect}>
          <X size={16} aria-hidden />
        </span>
      )}
      {favorite && <FavoriteStar {...favorite} />}
    </div>
  )
}

/**
 * A star for mouse and touch. It is hidden from screen readers, because options cannot contain buttons;
 * `FavoriteButton` serves keyboard users.
 */
function FavoriteStar(record: FavoriteRecord) {
  const [isFavorite, toggle] = useFavorite(record)
  return (
    <span
      aria-hidden
      className={css.star}
      data-on={isFavorite ? '' : undefined}
      onClick={(event) => {
        event.stopPropagation()
        toggle()
      }}
    >
      <Star size={18} />
    </span>
  )
}
