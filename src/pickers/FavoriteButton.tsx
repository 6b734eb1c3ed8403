import { useFavoritesRegister } from '../data/favorites.ts'
import { useT } from '../i18n/texts.ts'
import type { EntityType } from '../model/index.ts'
import text from '../ui/look/text.module.css'

export interface FavoriteRecord {
  entity: EntityType
  id: number | string
}

/** Marks the record at the keyboard's place as a favourite. What one sees of it is the star in the list. */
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
  // It stays in memory when the server cannot be told.
  return [isFavorite(entity, id), () => void toggleFavorite(entity, id).catch(() => {})] as const
}
