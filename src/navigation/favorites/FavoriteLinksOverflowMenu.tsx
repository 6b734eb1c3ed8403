import { ChevronLeft } from 'lucide-react'
import { useRef, useState } from 'react'
import { useTenantNavigate } from '../../core/tenant.tsx'
import { useT } from '../../i18n/texts.ts'
import { mergeRefs } from '../../lib/dom.ts'
import { ChevronDownIcon } from '../../ui/look/icons.tsx'
import navigation from '../NavigationItem.module.css'
import { DRAG_HOVER_OPEN_DELAY, links, linksAndFolders, useAfter, useFavoriteDrop, useHoverIntent } from './dragging.ts'
import { FavoriteLinksList } from './FavoriteLinksList.tsx'
import { FavoritesPopover } from './FavoritesPopover.tsx'
import css from './favorites.module.css'
import { type FavoriteActiveLink, type FavoriteItem, type FavoriteLink, favoriteLinkTarget } from './favoriteTree.ts'

interface Props {
  /** The favourites that do not fit into the bar. */
  items: readonly FavoriteItem[]
  /** The number of items before them. */
  offset: number
  activeLink: FavoriteActiveLink
}

export function FavoriteLinksOverflowMenu({ items, offset, activeLink }: Props) {
  const t = useT()
  const navigate = useTenantNavigate()
  const button = useRef<HTMLButtonElement>(null)
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const [folderId, openFolder] = useState<string>()
  const { isOver, drop } = useFavoriteDrop(linksAndFolders, {})
  const open = () => {
    openFolder(undefined)
    setAnchor(button.current)
  }
  const close = () => setAnchor(null)
  useAfter(isOver, DRAG_HOVER_OPEN_DELAY, open)
  if (!items.length && !anchor) return null

  const go = ({ href }: FavoriteLink) => {
    close()
    navigate(favoriteLinkTarget(href))
  }
  const folder = items.find((item) => item.id === folderId)
  const isActive = items.some(({ id }) => id === (activeLink.folderId ?? activeLink.linkId))
  return (
    <>
      <button
        ref={mergeRefs(button, drop)}
        type="button"
        className={`${navigation.link} ${css.folder}`}
        aria-current={isActive ? 'page' : undefined}
        aria-haspopup="dialog"
        onClick={open}
      >
        {items.length} {t('FAV_LINKS.MORE')}
        <ChevronDownIcon size={16} />
      </button>
      <FavoritesPopover anchorEl={anchor} onClose={close}>
        {folder?.kind === 'folder' ? (
          <>
            <BackRow name={folder.name} onClick={() => openFolder(undefined)} />
            <FavoriteLinksList items={folder.links} folder={folder.id} activeLink={activeLink} onLinkClick={go} />
          </>
        ) : (
          <FavoriteLinksList
            items={items}
            startIndex={offset}
            activeLink={activeLink}
            onLinkClick={go}
            onFolderClick={({ id }) => openFolder(id)}
          />
        )}
      </FavoritesPopover>
    </>
  )
}

function BackRow({ name, onClick }: { name: string; onClick: () => void }) {
  const t = useT()
  const { isOver, drop } = useFavoriteDrop(links, {})
  useAfter(useHoverIntent(isOver), DRAG_HOVER_OPEN_DELAY, onClick)
  return (
    <button ref={drop} type="button" className={`${css.entry} ${css.back}`} onClick={onClick}>
      <ChevronLeft size={16} aria-hidden />
      <span>
        {t('LOGIN.MFA.BACK')} | {name}
      </span>
    </button>
  )
}
