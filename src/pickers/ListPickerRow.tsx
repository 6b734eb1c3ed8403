import { Star, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { useFavoritesRegister } from '../data/favorites.ts'
import { useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import { Checkbox } from '../ui/Checkbox.tsx'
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
  favorite?: FavoriteProps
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
      {withCheckbox && <Checkbox aria-hidden tabIndex={-1} readOnly checked={isChosen} />}
      <span className={css.content}>{children}</span>
      {count !== undefined && <span className={css.count}>({count})</span>}
      {isChosen && withDeselect && <X size={16} aria-hidden className={css.deselect} />}
      {favorite && <FavoriteStar {...favorite} isReachable={isActive} />}
    </div>
  )
}

interface FavoriteProps {
  entity: EntityType
  id: number | string
}

/** The keyboard reaches the star of the marked row only, so that the way past the list is short. */
function FavoriteStar({ entity, id, isReachable }: FavoriteProps & { isReachable: boolean }) {
  const t = useT()
  const { register, toggleFavorite } = useFavoritesRegister()
  const isFavorite = !!register[entity]?.some((favorite) => String(favorite) === String(id))
  return (
    <button
      type="button"
      className={css.star}
      tabIndex={isReachable ? 0 : -1}
      aria-label={t('COMMON.FAVORITES')}
      aria-pressed={isFavorite}
      onClick={(event) => {
        event.stopPropagation()
        toggleFavorite(entity, id).catch(() => {})
      }}
    >
      <Star size={18} aria-hidden />
    </button>
  )
}
