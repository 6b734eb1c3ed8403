import type { ListDefinition } from '../tables/defineList.ts'
import type { ListProps } from '../ui/screens/screens.tsx'
import { lazyImport } from '../ui/waiting/lazy.tsx'

/** The screen of a list that a module of its own defines. */
export const listScreen = (load: () => Promise<{ list: ListDefinition }>) =>
  lazyImport(async () => {
    // What all lists have in common is not part of the first load either.
    const [{ list }, { EntityList }] = await Promise.all([load(), import('./EntityList.tsx')])
    return { List: (props: ListProps) => <EntityList list={list} {...props} /> }
  }, 'List')
