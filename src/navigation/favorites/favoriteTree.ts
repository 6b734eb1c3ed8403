import { DateTime } from 'luxon'
import { randomUuid } from '../../lib/text.ts'
import { type EntityType, entityDefinitions } from '../../model/index.ts'
import { buildListPrefilter, encodeListSettings } from '../../tables/listSettings.ts'

export interface FavoriteLink {
  kind: 'link'
  id: string
  name: string
  /** The path without the tenant. */
  href: string
}

/** A folder contains only links. */
export interface FavoriteLinksFolder {
  kind: 'folder'
  id: string
  name: string
  links: FavoriteLink[]
}

export type FavoriteItem = FavoriteLink | FavoriteLinksFolder
/** The items of the favourites bar, in their order. It is immutable. */
export type FavoriteTree = readonly FavoriteItem[]

/**
 * Returns the readable items of the stored value. Other programs write it, too, and an error would break the header of
 * every page.
 */
export function favoritesIn(stored: unknown): FavoriteTree {
  type Stored = { kind?: unknown; href?: unknown; links?: unknown } | null
  const isLink = (item: Stored) => item?.kind === 'link' && typeof item.href === 'string'
  const isFolder = (item: Stored) => item?.kind === 'folder' && Array.isArray(item.links) && item.links.every(isLink)
  return Array.isArray(stored) ? stored.filter((item) => isLink(item) || isFolder(item)) : []
}

/** What can be added to the tree: a link, a group of links, or an existing item by its id. */
export type Favorable =
  { name: string; href: string } | { name?: string; links: NewLink[] } | { id: string; kind?: FavoriteItem['kind'] }
type NewLink = Pick<FavoriteLink, 'name' | 'href'>

/** The target position. By default the end of the bar. */
export interface FavoriteLinkPosition {
  /** Inside this folder. */
  folder?: string
  /** Before the item with this index. */
  index?: number
  /** After this item. */
  after?: string
}

const createFavoriteLink = ({ name, href }: NewLink): FavoriteLink => ({
  kind: 'link',
  id: randomUuid(),
  name,
  href,
})

/** The default name of a new folder, with the next free number. It is the same in all languages. */
export function nextFolderName(tree: FavoriteTree) {
  const numbers = tree.map((item) => (item.kind === 'folder' ? Number(/^Neuer Ordner (\d+)$/.exec(item.name)?.[1]) : 0))
  return `Neuer Ordner ${Math.max(0, ...numbers.filter(Boolean)) + 1}`
}

const findItem = (tree: FavoriteTree, id: string) =>
  tree.flatMap((item) => (item.kind === 'folder' ? [item, ...item.links] : [item])).find((item) => item.id === id)

const itemOf = (tree: FavoriteTree, given: Favorable): FavoriteItem | undefined => {
  if ('id' in given) return findItem(tree, given.id)
  if ('href' in given) return createFavoriteLink(given)
  const { name = nextFolderName(tree), links } = given
  return { kind: 'folder', id: randomUuid(), name, links: links.map(createFavoriteLink) }
}

export const removeFavorite = (tree: FavoriteTree, isUnwanted: (item: FavoriteItem) => boolean): FavoriteTree =>
  tree
    .filter((item) => !isUnwanted(item))
    .map((item) => (item.kind === 'folder' ? { ...item, links: item.links.filter((link) => !isUnwanted(link)) } : item))

/** Adds or moves an item. Folders can only be in the bar itself. */
export function placeFavorite(tree: FavoriteTree, given: Favorable, position: FavoriteLinkPosition = {}): FavoriteTree {
  const item = itemOf(tree, given)
  if (!item) return tree
  /** Inserts a copy, so that the original can be identified and removed. */
  const insert = <Item extends FavoriteItem>(list: readonly Item[], added: Item) => {
    const { index = position.after ? list.findIndex(({ id }) => id === position.after) + 1 : list.length } = position
    return list.toSpliced(index, 0, { ...added })
  }
  const isInFolder = item.kind === 'link' && position.folder
  if (isInFolder && !tree.some(({ id }) => id === position.folder)) return tree
  const placed = isInFolder
    ? tree.map((other) =>
        other.kind === 'folder' && other.id === position.folder
          ? { ...other, links: insert(other.links, item) }
          : other,
      )
    : insert(tree, item)
  return removeFavorite(placed, (other) => other === item)
}

/** Replaces a link in the bar with a new folder that contains it and another link. */
export function combineLinks(tree: FavoriteTree, targetId: string, given: Favorable): FavoriteTree {
  const item = itemOf(tree, given)
  if (item?.kind !== 'link' || item.id === targetId) return tree
  const others = removeFavorite(tree, (other) => other === item)
  return others.map((target) =>
    target.kind === 'link' && target.id === targetId
      ? { kind: 'folder', id: randomUuid(), name: nextFolderName(others), links: [target, item] }
      : target,
  )
}

export const renameFolder = (tree: FavoriteTree, id: string, name: string): FavoriteTree =>
  tree.map((item) => (item.id === id ? { ...item, name } : item))

/** The favourite that links to the current page, and its folder. */
export interface FavoriteActiveLink {
  linkId?: string
  folderId?: string
}

export function activeFavorite(tree: FavoriteTree, path: string): FavoriteActiveLink {
  const leadsHere = ({ href }: FavoriteLink) => `${path}/`.startsWith(`${href.split('?')[0]}/`)
  for (const item of tree) {
    const link = item.kind === 'link' ? item : item.links.find(leadsHere)
    if (link && leadsHere(link)) return { linkId: link.id, folderId: item.kind === 'folder' ? item.id : undefined }
  }
  return {}
}

/** Adds a date filter to links to lists that have a date: they open with this and the last year. */
export function favoriteLinkTarget(href: string) {
  const entity = /\/more\/entity\/([^/?(]+)/.exec(href)?.[1] as EntityType
  if (!(entity in entityDefinitions)) return href
  const now = DateTime.now()
  const value = { startDate: now.minus({ years: 1 }).startOf('year').toISO(), endDate: now.endOf('year').toISO() }
  const settings = buildListPrefilter(entity, { date: { value } })
  if (!settings) return href
  const { pathname, searchParams } = new URL(href, window.location.origin)
  searchParams.set('settings', encodeListSettings(settings))
  return `${pathname}?${searchParams}`
}
