import { matchPath } from 'react-router'
import { Loadable, lazyImport } from '../ui/lazy.tsx'
import type { Screens } from '../ui/screens.tsx'
import { lists } from './lists.ts'
import { MaskPlaceholder, masks } from './masks.ts'
import { previews } from './previews.ts'
import { hasPage, recordPath, startPath } from './routes.tsx'

const PickFromListDialog = Loadable(lazyImport(() => import('../lists/PickFromListDialog.tsx'), 'PickFromListDialog'))
const NavigationBarTimeTracker = lazyImport(
  () => import('../time/tracker/NavigationBarTimeTracker.tsx'),
  'NavigationBarTimeTracker',
)

/** Addresses name entities as they like: one called "constructor" has no screen. */
const onlyOwn = <Table extends object>(table: Table): Table => Object.assign(Object.create(null), table)

export const screens: Screens = {
  masks: onlyOwn(masks),
  MaskPlaceholder,
  lists: onlyOwn(lists),
  previews: onlyOwn(previews),
  PickFromListDialog,
  headerTools: [NavigationBarTimeTracker],
  startPath,
  recordPath,
  hasScreen,
}

/** Menus ask for the same few paths with every step that somebody takes. */
const known = new Map<string, boolean>()

function hasScreen(path: string) {
  const list = known.has(path) ? undefined : matchPath('/more/entity/:entityType', path)
  const isThere = known.get(path) ?? (list ? `${list.params.entityType}` in screens.lists : hasPage(path))
  known.set(path, isThere)
  return isThere
}
