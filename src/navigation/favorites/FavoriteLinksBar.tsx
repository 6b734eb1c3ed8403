import { useRef, useState } from 'react'
import { useActivePathname, useTenantNavigate } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import { mergeRefs } from '../../lib/dom.ts'
import { ContextMenu } from '../../ui/layers/ContextMenu.tsx'
import { ChevronDownIcon } from '../../ui/look/icons.tsx'
import navigation from '../NavigationItem.module.css'
import { NavigationItem } from '../NavigationItem.tsx'
import { OverflowList } from '../OverflowList.tsx'
import {
  DRAG_HOVER_OPEN_DELAY,
  everything,
  FavoriteDrag,
  links,
  linksAndFolders,
  useAfter,
  useFavoriteDrag,
  useFavoriteDrop,
} from './dragging.ts'
import { FavoriteLinksList } from './FavoriteLinksList.tsx'
import { FavoriteLinksOverflowMenu } from './FavoriteLinksOverflowMenu.tsx'
import { FavoriteLinkContextMenu, FavoriteMenuItem, FolderContextMenu, FolderNameInput } from './FavoriteMenus.tsx'
import { FavoritesPopover } from './FavoritesPopover.tsx'
import css from './favorites.module.css'
import {
  activeFavorite,
  combineLinks,
  type FavoriteActiveLink,
  type FavoriteLink,
  type FavoriteLinkPosition,
  type FavoriteLinksFolder,
  favoriteLinkTarget,
  placeFavorite,
} from './favoriteTree.ts'
import { useFavoriteLinks } from './useFavoriteLinks.ts'

/** The user's favourite links in the header. Links that do not fit are in a menu at the end. */
export function FavoriteLinksBar() {
  const t = useT()
  const { favoriteLinks, change } = useFavoriteLinks()
  const activeLink = activeFavorite(favoriteLinks, useActivePathname().activePathname)
  const { isUnderWay, drop } = useFavoriteDrop(everything, { onDrop: (dragged) => change(placeFavorite, dragged) })
  const isEmpty = !favoriteLinks.length
  return (
    <ContextMenu
      className={css.bar}
      content={
        <FavoriteMenuItem onClick={() => change(placeFavorite, { links: [] })}>
          {t('FAV_LINKS.CREATE_FOLDER')}
        </FavoriteMenuItem>
      }
    >
      <div
        ref={drop}
        role="navigation"
        aria-label={t('MORE.INDIVIDUAL_NAVIGATION')}
        className={css.area}
        data-empty={isEmpty ? '' : undefined}
        data-dragging={isUnderWay ? '' : undefined}
      >
        <DropZone position={{ index: 0 }} isWide={isEmpty} />
        {!isEmpty && (
          <OverflowList
            className={css.items}
            items={favoriteLinks}
            visibleItemRenderer={(item) =>
              item.kind === 'link' ? (
                <FavoriteLinkBarItem key={item.id} link={item} active={item.id === activeLink.linkId} />
              ) : (
                <FavoriteLinksFolderBarItem key={item.id} folder={item} activeLink={activeLink} />
              )
            }
            overflowRenderer={(items) => (
              <>
                <FavoriteLinksOverflowMenu
                  items={items}
                  offset={favoriteLinks.length - items.length}
                  activeLink={activeLink}
                />
                <DropZone position={{ index: favoriteLinks.length }} isWide />
              </>
            )}
          />
        )}
      </div>
    </ContextMenu>
  )
}

/** The gap between two items. It is highlighted when the dragged item would be inserted there. */
function DropZone({ position, isWide = false }: { position: FavoriteLinkPosition; isWide?: boolean }) {
  const { change } = useFavoriteLinks()
  const { isOver, drop } = useFavoriteDrop(linksAndFolders, {
    onDrop: (dragged) => change(placeFavorite, dragged, position),
  })
  return (
    <span ref={drop} className={css.zone} data-wide={isWide ? '' : undefined} data-over={isOver ? '' : undefined} />
  )
}

function FavoriteLinkBarItem({ link, active }: { link: FavoriteLink; active: boolean }) {
  const { change } = useFavoriteLinks()
  const drag = useFavoriteDrag(FavoriteDrag.FAVORITE_LINK, link)
  const { isOver, drop } = useFavoriteDrop(links, { onDrop: (dragged) => change(combineLinks, link.id, dragged) })
  return (
    <FavoriteLinkContextMenu link={link}>
      {({ onContextMenu }) => (
        <div ref={mergeRefs(drag, drop)} className={css.item} data-over={isOver ? '' : undefined}>
          <NavigationItem
            title={link.name}
            href={favoriteLinkTarget(link.href)}
            active={active}
            onContextMenu={onContextMenu}
          />
          <DropZone position={{ after: link.id }} />
        </div>
      )}
    </FavoriteLinkContextMenu>
  )
}

function FavoriteLinksFolderBarItem({
  folder,
  activeLink,
}: {
  folder: FavoriteLinksFolder
  activeLink: FavoriteActiveLink
}) {
  const { change } = useFavoriteLinks()
  const navigate = useTenantNavigate()
  const button = useRef<HTMLButtonElement>(null)
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const [widthOfName, setWidthOfName] = useState<number>()
  const drag = useFavoriteDrag(FavoriteDrag.FAVORITE_LINKS_FOLDER, folder)
  const { isOver, drop } = useFavoriteDrop(links, {
    onDrop: (dragged) => change(placeFavorite, dragged, { folder: folder.id }),
  })
  const open = () => setAnchor(button.current)
  const close = () => setAnchor(null)
  useAfter(isOver, DRAG_HOVER_OPEN_DELAY, open)
  if (widthOfName)
    return <FolderNameInput folder={folder} width={widthOfName} onEnd={() => setWidthOfName(undefined)} />
  return (
    <>
      <FolderContextMenu folder={folder} onRename={() => setWidthOfName(button.current?.offsetWidth)}>
        {({ onContextMenu }) => (
          <div ref={mergeRefs(drag, drop)} className={css.item} data-over={isOver ? '' : undefined}>
            <button
              ref={button}
              type="button"
              className={`${navigation.link} ${css.folder}`}
              aria-current={folder.id === activeLink.folderId ? 'page' : undefined}
              aria-haspopup="dialog"
              onClick={open}
              onContextMenu={onContextMenu}
            >
              {folder.name}
              <ChevronDownIcon size={16} />
            </button>
            <DropZone position={{ after: folder.id }} />
          </div>
        )}
      </FolderContextMenu>
      <FavoritesPopover anchorEl={anchor} onClose={close}>
        <FavoriteLinksList
          items={folder.links}
          folder={folder.id}
          activeLink={activeLink}
          onLinkClick={({ href }) => {
            close()
            navigate(favoriteLinkTarget(href))
          }}
        />
      </FavoritesPopover>
    </>
  )
}
