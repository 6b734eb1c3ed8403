import { useCallback, useMemo } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useLatest } from '../../lib/useLatest.ts'
import { type FavoriteTree, favoritesIn } from './favoriteTree.ts'

/** The user's favourite links and a function to change them: `change(removeFavorite, isUnwanted)`. */
export function useFavoriteLinks() {
  const { value, set } = useSetting(SettingsCatalogue.favoriteLinks())
  const favoriteLinks = useMemo(() => favoritesIn(value), [value])
  const latest = useLatest({ favoriteLinks, set })
  const change = useCallback(
    <Rest extends unknown[]>(operation: (tree: FavoriteTree, ...rest: Rest) => FavoriteTree, ...rest: Rest) => {
      const { favoriteLinks: tree, set } = latest.current
      const changed = operation(tree, ...rest)
      if (changed !== tree) void set([...changed])
    },
    [latest],
  )
  return { favoriteLinks, change }
}
