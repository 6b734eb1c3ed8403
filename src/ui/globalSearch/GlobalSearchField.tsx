import { Search } from 'lucide-react'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { tinykeys } from 'tinykeys'
import { trackEvent } from '../../core/analytics.ts'
import { useT } from '../../i18n/texts.ts'
import css from './GlobalSearch.module.css'
import { GlobalSearchPopover, type GlobalSearchProps } from './GlobalSearchPopover.tsx'

interface Props extends GlobalSearchProps {
  /** False if there is no room for the field. Ctrl+K opens the search all the same. */
  hasRoom?: boolean
}

/**
 * The search for companies, contacts and projects in the top bar. Ctrl+K opens it from anywhere, also over an open
 * form.
 */
export function GlobalSearchField({ hasRoom = true, ...search }: Props) {
  const t = useT()
  const field = useRef<HTMLButtonElement>(null)
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const open = () => setAnchor(field.current ?? document.body)

  useEffect(() => {
    if (hasRoom) trackEvent('Search', { entryPoint: 'NavigationBar' })
  }, [hasRoom])
  const onShortcut = useEffectEvent((event: KeyboardEvent) => {
    event.preventDefault()
    open()
  })
  // Listens in the capture phase, because forms keep their keys from the page below.
  useEffect(() => tinykeys(window, { '$mod+k': (event) => onShortcut(event) }, { capture: true }), [])

  return (
    <>
      {!hasRoom && <i ref={field} className={css.place} />}
      {hasRoom && (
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
      )}
      {anchor && <GlobalSearchPopover {...search} anchorEl={anchor} onClose={() => setAnchor(null)} />}
    </>
  )
}
