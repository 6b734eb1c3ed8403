import { Search } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { tinykeys } from 'tinykeys'
import { trackEvent } from '../../core/analytics.ts'
import { useT } from '../../i18n/texts.ts'
import css from './GlobalSearch.module.css'
import { GlobalSearchPopover, type GlobalSearchProps } from './GlobalSearchPopover.tsx'

/** The search for companies and contacts in the top bar. Ctrl+K opens it, too. */
export function GlobalSearchField(search: GlobalSearchProps) {
  const t = useT()
  const field = useRef<HTMLButtonElement>(null)
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const open = () => setAnchor(field.current)

  useEffect(() => {
    trackEvent('Search', { entryPoint: 'NavigationBar' })
    return tinykeys(window, {
      '$mod+k': (event) => {
        event.preventDefault()
        setAnchor(field.current)
      },
    })
  }, [])

  return (
    <>
      <button
        ref={field}
        type="button"
        className={css.field}
        aria-haspopup="dialog"
        aria-expanded={!!anchor}
        aria-keyshortcuts="Control+K"
        onClick={open}
        onKeyDown={(event) => {
          // Typing on the button opens the search. The typed text goes into its field.
          if (event.key.length !== 1 || event.ctrlKey || event.metaKey || event.altKey) return
          event.preventDefault()
          open()
        }}
      >
        <Search size={16} aria-hidden />
        {t('PICKER.SEARCH.DEFAULT')}
      </button>
      {anchor && <GlobalSearchPopover {...search} anchorEl={anchor} onClose={() => setAnchor(null)} />}
    </>
  )
}
