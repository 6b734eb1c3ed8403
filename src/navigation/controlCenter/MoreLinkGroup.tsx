import { trackEvent } from '../../core/analytics.ts'
import { HighlightedMatch } from '../../ui/HighlightedMatch.tsx'
import { ButtonOrLink } from '../../ui/link.tsx'
import text from '../../ui/text.module.css'
import css from './MorePage.module.css'
import type { FoundGroup } from './moreEntries.ts'

/** A heading and the links below it. */
export function MoreLinkGroup({ group, isLeftOut }: { group: FoundGroup; isLeftOut: boolean }) {
  return (
    <section className={css.group} data-left-out={isLeftOut ? '' : undefined}>
      <h2 className={text.heading4}>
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
              <li key={link.name}>
                <ButtonOrLink
                  className={css.link}
                  href={link.href}
                  disabled={link.disabled}
                  title={link.name}
                  onClick={() => trackEvent('TabElementControlCenter ', { name: link.name })}
                >
                  <HighlightedMatch result={link.result} />
                </ButtonOrLink>
              </li>
            ))}
          </ul>
        </div>
      ))}
    </section>
  )
}
