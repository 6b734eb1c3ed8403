import { useEffect } from 'react'
import { storedList, storeList } from '../../lib/storedList.ts'
import type { EntityType } from '../../model/index.ts'
import { useScreens } from '../screens/screens.tsx'
import { HEAD_START, loadInAdvance } from './lazy.tsx'

const STORAGE_KEY = 'recentLists'
/** The number of lists that are preloaded. */
const MOST = 6

/**
 * Preloads the code of the last used lists with their forms and previews when the browser is idle. All others load on
 * demand.
 */
export function useComingCode(shown?: EntityType) {
  const { lists, masks, previews } = useScreens()
  useEffect(() => {
    const recent = [...new Set([...(shown ? [shown] : []), ...recentLists()])].slice(0, MOST)
    if (shown) storeList(localStorage, STORAGE_KEY, recent)
    const load = () => {
      for (const entity of recent)
        for (const screens of [lists, previews, masks]) loadInAdvance(() => screens[entity]?.preload?.())
    }
    const timer = setTimeout(load, HEAD_START)
    return () => clearTimeout(timer)
  }, [shown, lists, masks, previews])
}

const recentLists = () => storedList<EntityType>(localStorage, STORAGE_KEY) ?? ['customer', 'supplier']
