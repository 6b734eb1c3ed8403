import css from './HighlightedMatch.module.css'
import type { SearchMatch } from './searchMatch.ts'

/** Highlights the matches of a search in a text. */
export function HighlightedMatch({ result }: { result: SearchMatch }) {
  return result.fragments.map(({ match, text, position: [start] }) =>
    match ? (
      <mark key={start} className={css.match}>
        {text}
      </mark>
    ) : (
      text
    ),
  )
}
