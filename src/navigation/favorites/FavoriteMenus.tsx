import MenuItem from '@mui/material/MenuItem'
import { type ComponentProps, useState } from 'react'
import { parseTenantPath, useOpenInNewTab } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import { isWindowChange } from '../../ui/fields/fieldEntry.ts'
import { ContextMenu, ContextMenuDismissTrigger } from '../../ui/layers/ContextMenu.tsx'
import { useUnsavedInput } from '../../ui/stack/leaving.ts'
import css from './favorites.module.css'
import type { FavoriteLink, FavoriteLinksFolder } from './favoriteTree.ts'
import { removeFavorite, renameFolder } from './favoriteTree.ts'
import { useFavoriteLinks } from './useFavoriteLinks.ts'

type Children = Pick<ComponentProps<typeof ContextMenu>, 'children'>

export const FavoriteMenuItem = (item: ComponentProps<typeof MenuItem>) => (
  <MenuItem {...item} className={ContextMenuDismissTrigger} />
)

export function FavoriteLinkContextMenu({ link, children }: Children & { link: FavoriteLink }) {
  const t = useT()
  const open = useOpenInNewTab()
  const { tenant, restPath } = parseTenantPath(link.href)
  return (
    <ContextMenu
      content={[
        <FavoriteMenuItem key="open" onClick={() => open(restPath, tenant)}>
          {t('FAV_LINKS.OPEN_IN_A_NEW_TAB')}
        </FavoriteMenuItem>,
        <RemoveEntry key="remove" id={link.id} />,
      ]}
    >
      {children}
    </ContextMenu>
  )
}

interface FolderMenuProps extends Children {
  folder: FavoriteLinksFolder
  onRename: () => void
}

export function FolderContextMenu({ folder, onRename, children }: FolderMenuProps) {
  const t = useT()
  return (
    <ContextMenu
      content={[
        <FavoriteMenuItem key="rename" onClick={onRename}>
          {t('FAV_LINKS.RENAME')}
        </FavoriteMenuItem>,
        <RemoveEntry key="remove" id={folder.id} />,
      ]}
    >
      {children}
    </ContextMenu>
  )
}

function RemoveEntry({ id }: { id: string }) {
  const t = useT()
  const { change } = useFavoriteLinks()
  return (
    <FavoriteMenuItem onClick={() => change(removeFavorite, (item) => item.id === id)}>
      {t('FAV_LINKS.REMOVE')}
    </FavoriteMenuItem>
  )
}

interface FolderNameProps {
  folder: FavoriteLinksFolder
  /** In pixels. */
  width?: number
  onEnd: () => void
}

/** Edits the name of a folder in place. */
export function FolderNameInput({ folder, width, onEnd }: FolderNameProps) {
  const t = useT()
  const { change } = useFavoriteLinks()
  const [name, setName] = useState(folder.name)
  useUnsavedInput(name !== folder.name)
  return (
    <input
      // The user has just chosen to rename the folder.
      // biome-ignore lint/a11y/noAutofocus: see above
      autoFocus
      className={css.name}
      style={{ width }}
      aria-label={t('FAV_LINKS.RENAME')}
      value={name}
      onChange={({ target }) => setName(target.value)}
      onFocus={(event) => isWindowChange(event) || event.target.select()}
      onKeyDown={({ key, currentTarget }) => {
        if (key === 'Enter') currentTarget.blur()
        if (key === 'Escape') onEnd()
      }}
      onBlur={(event) => {
        if (isWindowChange(event)) return
        if (name.trim()) change(renameFolder, folder.id, name)
        onEnd()
      }}
    />
  )
}
