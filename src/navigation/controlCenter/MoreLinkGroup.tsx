/*
 * Shows one group of the Control Center with its subgroups and links. Each link can be opened,
 * starred or dragged, and the heading drags the group as a folder. Stars and drags deal with the
 * same favourites, which `useFavoriteLinks` supplies. Names are drawn from the search results, so
 * that the hits are highlighted.
 */
import { Star } from 'lucide-react'
import { trackEvent } from '../../core/analytics.ts'
import { useT } from '../../i18n/texts.ts'
import { ButtonOrLink } from '../../ui/buttons/link.tsx'
import { HighlightedMatch } from '../../ui/lists/HighlightedMatch.tsx'
import text from '../../ui/look/text.module.css'
import { FavoriteDrag, useFavoriteDrag } from '../favorites/dragging.ts'
import { type FavoriteItem, placeFavorite, removeFavorite } from '../favorites/favoriteTree.ts'
import { useFavoriteLinks } from '../favorites/useFavoriteLinks.ts'
import css from './MorePage.module.css'
import type { FoundGroup } from './moreEntries.ts'

/** A group of links. The user can drag a single link or the whole group into the header. */
export function MoreLinkGroup({ group, isLeftOut }: { group: FoundGroup; isLeftOut: boolean }) {
  // The folder takes the enabled links of all subgroups in one flat list, so the names of the
  // subgroups are not part of it.
  const links = group.subgroups.flatMap(({ links }) => links).filter(({ disabled }) => !disabled)
  // A group whose links are all disabled would give an empty folder, so its heading cannot be
  // dragged.
  const canDrag = links.length > 0
  const drag = useFavoriteDrag(FavoriteDrag.LINKS_FOLDER, { name: group.name, links }, canDrag)
  // A group that is left out is still rendered and only gets an attribute for the styles.
  return (
    <section className={css.group} data-left-out={isLeftOut ? '' : undefined}>
      <h2 ref={drag} className={text.heading4} data-draggable={canDrag ? '' : undefined}>
        <HighlightedMatch result={group.result} />
      </h2>
      {group.subgroups.map(({ name, result, links }) => (
        <div key={name ?? ''}>
          {name && (
            <h3 className={text.caption}>
              <HighlightedMatch result={result} />
            </h3>
          )}
          <ul className={css.links}>
            {links.map((link) => (
              <MoreLinkItem key={`${link.href} ${link.name}`} link={link} />
            ))}
          </ul>
        </div>
      ))}
    </section>
  )
}

/**
 * One link with its star. A disabled link stays visible, but can be neither starred nor dragged.
 */
function MoreLinkItem({ link }: { link: FoundGroup['subgroups'][number]['links'][number] }) {
  const t = useT()
  const { name, href, disabled } = link
  const { favoriteLinks, change } = useFavoriteLinks()
  const drag = useFavoriteDrag(FavoriteDrag.LINK, { name, href }, !disabled)
  // The address alone decides whether a favourite is this link, so one with a different name still
  // counts.
  const leadsThere = (item: FavoriteItem) => item.kind === 'link' && item.href === href
  // Links inside folders count too, so the star is also pressed for a link that came in with a
  // dragged group.
  const isFavorite = favoriteLinks.some(
    (item) => leadsThere(item) || (item.kind === 'folder' && item.links.some(leadsThere)),
  )
  return (
    <li ref={drag}>
      <button
        type="button"
        className={css.star}
        disabled={disabled}
        aria-pressed={isFavorite}
        aria-label={`${t('COMMON.FAVORITES')}: ${name}`}
        onClick={() => (isFavorite ? change(removeFavorite, leadsThere) : change(placeFavorite, { name, href }))}
      >
        <Star size={16} aria-hidden />
      </button>
      <ButtonOrLink
        className={css.link}
        href={href}
        disabled={disabled}
        title={name}
        draggable={false}
        onClick={() => trackEvent('TabElementControlCenter ', { name })}
      >
        <HighlightedMatch result={link.result} />
      </ButtonOrLink>
    </li>
  )
}
