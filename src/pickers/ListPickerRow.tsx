import { Star, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { Checkbox } from '../ui/fields/Checkbox.tsx'
import { type FavoriteRecord, useFavorite } from './FavoriteButton.tsx'
import css from './ListPickerRow.module.css'

interface Props {
  id: string
  /** The keyboard is here. */
  isActive: boolean
  isChosen: boolean
  isDisabled: boolean
  withCheckbox: boolean
  /** A cross on the chosen row says that a click takes it back. */
  withDeselect: boolean
  /** How often a value occurs. */
  count?: number
  /** The record, where it can be marked as a favourite. */
  favorite?: FavoriteRecord
  onPoint: () => void
  onChoose: () => void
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
      onClick={isDisabled ? undefined : onChoose}
    >
      {withCheckbox && <Checkbox inert readOnly checked={isChosen} />}
      <span className={css.content}>{children}</span>
      {count !== undefined && <span className={css.count}>({count})</span>}
      {isChosen && withDeselect && <X size={16} aria-hidden className={css.deselect} />}
      {favorite && <FavoriteStar {...favorite} />}
    </div>
  )
}

/** For the mouse and the thumb: a list can hold no buttons. The keyboard has one before the list. */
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
