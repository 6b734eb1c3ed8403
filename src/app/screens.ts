import { matchPath } from 'react-router'
import { recent } from '../lib/recent.ts'
import type { Screens } from '../ui/screens/screens.tsx'
import { lazyDialog, lazyImport, MissingUnseen } from '../ui/waiting/lazy.tsx'
import { lists } from './lists.ts'
import { MaskPlaceholder, masks } from './masks.ts'
import { previews } from './previews.ts'
import { hasPage, recordPath, startPath } from './routes.tsx'

const PickFromListDialog = lazyDialog(() => import('../lists/PickFromListDialog.tsx'), 'PickFromListDialog')
const NavigationBarTimeTracker = lazyImport(
  () => import('../time/tracker/NavigationBarTimeTracker.tsx'),
  'NavigationBarTimeTracker',
  MissingUnseen,
)

/** Removes the prototype, so that an entity named "constructor" in an address finds no screen. */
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

/** Caches results, because menus check the same few paths on each navigation. */
const found = recent<boolean>(200)

function hasScreen(path: string) {
  const isScreen = () => {
    const list = matchPath('/more/entity/:entityType', path)
    return list ? `${list.params.entityType}` in screens.lists : hasPage(path)
  }
  return found.get(path) ?? found.set(path, isScreen())
}
