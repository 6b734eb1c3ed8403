import { useMemo } from 'react'
import { SettingsCatalogue } from '../core/settings/catalogue.ts'
import { useSetting } from '../core/settings/SettingsProvider.tsx'
import type { EntityType } from '../model/index.ts'
import type { Request } from './request.ts'

/** The user's favourite records, by entity. */
export function useFavoritesRegister() {
  const { value: register, set } = useSetting(SettingsCatalogue.favoritesRegister())
  return useMemo(() => {
    const idsOf = (entity: EntityType) => {
      const ids = register[entity]
      return Array.isArray(ids) ? ids : []
    }
    return {
      isFavorite: (entity: EntityType, id: number | string) =>
        idsOf(entity).some((favorite) => String(favorite) === String(id)),
      toggleFavorite: (entity: EntityType, id: number | string) => {
        const ids = idsOf(entity)
        const others = ids.filter((other) => String(other) !== String(id))
        return set({ ...register, [entity]: others.length < ids.length ? others : [...ids, id] })
      },
      /** Restricts a request to favourites. */
      transformDataRequest: <R extends Request>(request: R): R => {
        const ids = idsOf(request.entity)
        // Without favourites, the filter must match nothing. No record has the id 0.
        const isFavorite = { id: { $in: ids.length ? ids : ['0'] } }
        return { ...request, filter: [{ $and: [...(request.filter ?? []), isFavorite] }] }
      },
    }
  }, [register, set])
}
