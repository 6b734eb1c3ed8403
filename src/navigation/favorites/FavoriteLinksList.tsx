import { ChevronRight } from 'lucide-react'
import { useRef, useState } from 'react'
import type { XYCoord } from 'react-dnd'
import { useT } from '../../i18n/texts.ts'
import { mergeRefs } from '../../lib/dom.ts'
import {
  DRAG_HOVER_OPEN_DELAY,
  type DraggedFavorite,
  FavoriteDrag,
  links,
  linksAndFolders,
  useAfter,
  useFavoriteDrag,
  useFavoriteDrop,
  useHoverIntent,
} from './dragging.ts'
import { FavoriteLinkContextMenu, FolderContextMenu, FolderNameInput } from './FavoriteMenus.tsx'
import css from './favorites.module.css'
import {
  combineLinks,
  type FavoriteActiveLink,
  type FavoriteItem,
  type FavoriteLink,
  type FavoriteLinksFolder,
  placeFavorite,
} from './favoriteTree.ts'
import { useFavoriteLinks } from './useFavoriteLinks.ts'

interface Props {
  items: readonly FavoriteItem[]
  /** The index of the first item in the bar. */
  startIndex?: number
  /** The id of the folder that contains the links. */
  folder?: string
  activeLink: FavoriteActiveLink
  onLinkClick: (link: FavoriteLink) => void
  onFolderClick?: (folder: FavoriteLinksFolder) => void
}

/** A vertical list of favourites that the user can reorder. */
export function FavoriteLinksList({ items, startIndex = 0, folder, activeLink, onLinkClick, onFolderClick }: Props) {
  if (folder && !items.length) return <EmptyFolderPlaceholder folder={folder} />
  return (
    <div className={css.list}>
      {items.map((item, index) => {
        const place = { folder, index: startIndex + index }
        return item.kind === 'link' ? (
          <FavoriteLinkContextMenu key={item.id} link={item}>
            <ListEntry
              item={item}
              place={place}
              isActive={item.id === activeLink.linkId}
              onClick={() => onLinkClick(item)}
            />
          </FavoriteLinkContextMenu>
        ) : (
          <FolderEntry
            key={item.id}
            item={item}
            place={place}
            isActive={item.id === activeLink.folderId}
            onClick={() => onFolderClick?.(item)}
          />
        )
      })}
    </div>
  )
}

interface EntryProps<Item = FavoriteItem> {
  item: Item
  place: { folder?: string; index: number }
  isActive: boolean
  onClick: () => void
}

function FolderEntry(entry: EntryProps<FavoriteLinksFolder>) {
  const [isRenamed, setRenamed] = useState(false)
  if (isRenamed) return <FolderNameInput folder={entry.item} onEnd={() => setRenamed(false)} />
  return (
    <FolderContextMenu folder={entry.item} onRename={() => setRenamed(true)}>
      <ListEntry {...entry} />
    </FolderContextMenu>
  )
}

type Side = 'before' | 'into' | 'after'

function ListEntry({ item, place: { folder, index }, isActive, onClick }: EntryProps) {
  const { change } = useFavoriteLinks()
  const element = useRef<HTMLElement>(null)
  const [side, setSide] = useState<Side>()
  const isFolder = item.kind === 'folder'

  /** Links can be dropped into a folder. In the bar, a link dropped on another link creates a folder. */
  const canTake = (dragged: DraggedFavorite) =>
    !('id' in dragged && (dragged.id === item.id || dragged.kind === 'folder')) && (isFolder || !folder)
  const sideOf = (dragged: DraggedFavorite, pointer: XYCoord) =>
    favoriteLinkDropPosition(pointer.y, element.current!.getBoundingClientRect(), canTake(dragged))

  const drag = useFavoriteDrag(isFolder ? FavoriteDrag.FAVORITE_LINKS_FOLDER : FavoriteDrag.FAVORITE_LINK, item)
  const { isOver, drop } = useFavoriteDrop(linksAndFolders, {
    onHover: (dragged, pointer) => setSide(sideOf(dragged, pointer)),
    onDrop: (dragged, pointer) => {
      const side = sideOf(dragged, pointer)
      if (side !== 'into') change(placeFavorite, dragged, { folder, index: index + (side === 'after' ? 1 : 0) })
      else if (isFolder) change(placeFavorite, dragged, { folder: item.id })
      else change(combineLinks, item.id, dragged)
    },
  })
  const isMeant = useHoverIntent(isOver && side === 'into' && isFolder)
  useAfter(isMeant, DRAG_HOVER_OPEN_DELAY, onClick)
  return (
    <button
      ref={mergeRefs<HTMLElement>(element, drag, drop)}
      type="button"
      className={css.entry}
      data-drop={isOver ? side : undefined}
      aria-current={isActive ? 'page' : undefined}
      onClick={onClick}
    >
      <span>{item.name}</span>
      {isFolder && <ChevronRight size={16} aria-hidden />}
    </button>
  )
}

/**
 * The effect of a drop at a vertical position: on the middle half of an entry it goes into it, otherwise before or
 * after it.
 */
function favoriteLinkDropPosition(y: number, { top, height }: DOMRect, canTake: boolean): Side {
  const part = (y - top) / height
  if (canTake && part >= 0.25 && part < 0.75) return 'into'
  return part < 0.5 ? 'before' : 'after'
}

function EmptyFolderPlaceholder({ folder }: { folder: string }) {
  const t = useT()
  const { change } = useFavoriteLinks()
  const { isOver, drop } = useFavoriteDrop(links, { onDrop: (dragged) => change(placeFavorite, dragged, { folder }) })
  return (
    <p ref={drop} className={`${css.list} ${css.empty}`} data-drop={isOver ? 'into' : undefined}>
      {t('FAV_LINKS.EMPTY_FOLDER')}
    </p>
  )
}
