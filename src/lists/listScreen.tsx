import type { ListDefinition } from '../tables/defineList.ts'
import { lazyImport } from '../ui/lazy.tsx'
import type { ListProps } from '../ui/screens.tsx'
import { EntityList } from './EntityList.tsx'

/** The screen of a list that a module of its own defines. */
export const listScreen = (load: () => Promise<{ list: ListDefinition }>) =>
  lazyImport(async () => {
    const { list } = await load()
    return { List: (props: ListProps) => <EntityList list={list} {...props} /> }
  }, 'List')
