import { useFavoritesRegister } from '../data/favorites.ts'
import { useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import text from '../ui/look/text.module.css'

export interface FavoriteRecord {
  entity: EntityType
  id: number | string
}

/**
 * Marks the active record of a list as a favourite. Only for keyboard and screen reader users; others click the star in
 * the list.
 */
export function FavoriteButton({ name, ...record }: FavoriteRecord & { name: string }) {
  const t = useT()
  const [isFavorite, toggle] = useFavorite(record)
  return (
    <button type="button" className={text.unseen} aria-pressed={isFavorite} onClick={toggle}>
      {t('COMMON.FAVORITES')}: {name}
    </button>
  )
}

export function useFavorite({ entity, id }: FavoriteRecord) {
  const { isFavorite, toggleFavorite } = useFavoritesRegister()
  // If the request fails, the change is kept in memory.
  return [isFavorite(entity, id), () => void toggleFavorite(entity, id).catch(() => {})] as const
}
