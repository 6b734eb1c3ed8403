import { useState } from 'react'
import { useT } from '../../i18n/texts.ts'
import { useIsScreenFrom } from '../../lib/dom.ts'
import { ButtonOrLink } from '../../ui/buttons/link.tsx'
import text from '../../ui/look/text.module.css'
import { favoriteLinkTarget } from '../favorites/favoriteTree.ts'
import { useFavoriteLinks } from '../favorites/useFavoriteLinks.ts'
import css from './MorePage.module.css'

/**
 * The user's favourites as the first group of the Control Center, because phones have no bar for them. A further one appears
 * with the next visit: the links below would move away from the finger.
 */
export function PhoneFavorites() {
  const t = useT()
  const isDesk = useIsScreenFrom('md')
  const { favoriteLinks } = useFavoriteLinks()
  const [shown, setShown] = useState(favoriteLinks)
  if (!shown.length && favoriteLinks.length) setShown(favoriteLinks)
  if (isDesk || !shown.length) return null
  const links = shown.filter((item) => item.kind === 'link')
  const folders = shown.filter((item) => item.kind === 'folder')
  return (
    <section className={css.group}>
      <h2 className={text.heading4}>{t('COMMON.FAVORITES')}</h2>
      {[{ id: '', name: '', links }, ...folders].map((folder) => (
        <div key={folder.id}>
          {folder.name && <h3 className={text.caption}>{folder.name}</h3>}
          <ul className={css.links}>
            {folder.links.map(({ id, name, href }) => (
              <li key={id}>
                <ButtonOrLink className={css.link} href={favoriteLinkTarget(href)}>
                  {name}
                </ButtonOrLink>
              </li>
            ))}
          </ul>
        </div>
      ))}
    </section>
  )
}
