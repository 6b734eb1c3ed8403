import type { ListDefinition } from '../tables/defineList.ts'
import type { ListProps } from '../ui/screens/screens.tsx'
import { lazyImport } from '../ui/waiting/lazy.tsx'

/** The screen of a list that is defined in another module. */
export const listScreen = (load: () => Promise<{ list: ListDefinition }>) =>
  lazyImport(async () => {
    // The shared code of lists is also loaded lazily, to keep the first load small.
    const [{ list }, { EntityList }] = await Promise.all([load(), import('./EntityList.tsx')])
    return { List: (props: ListProps) => <EntityList list={list} {...props} /> }
  }, 'List')
