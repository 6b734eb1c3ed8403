import { ChevronDown, ChevronUp } from 'lucide-react'
import { useState } from 'react'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { remToPx } from '../../lib/dom.ts'
import { VerticalActionButton } from '../../ui/buttons/VerticalActionButton.tsx'
import { ResizableArea } from '../../ui/look/ResizableArea.tsx'
import { lazyImport } from '../../ui/waiting/lazy.tsx'
import css from './ArticleList.module.css'

export interface ArticleListProps {
  disabled?: boolean
  /** Gets an article with its `articlePositionFields`. */
  onAdd: (article: AnyRecord) => void
  /** Gets the name of a group of articles, which becomes a title. */
  onAddTitle: (text: string) => void
}

/** How high the list is while only its title shows, in rem. */
const FOLDED = 3.25

const ArticleTable = lazyImport(() => import('./ArticleTable.tsx'), 'ArticleTable')

/** Below the positions: all articles, folded away until somebody opens or draws them up. */
export function ArticleList(props: ArticleListProps) {
  const t = useT()
  const isShown = useSetting(SettingsCatalogue.erpShowArticle())
  const size = useSetting(SettingsCatalogue.erpArticleSize())
  // Whoever opens it wants to search; a list that stands open from last time takes nobody's focus away.
  const [isAskedFor, setAskedFor] = useState(false)
  const isOpen = isShown.value
  const Chevron = isOpen ? ChevronDown : ChevronUp
  const toggle = (
    <VerticalActionButton
      className={css.toggle}
      orientation="horizontal"
      color="primary"
      icon={<Chevron size={20} />}
      title={t('COMMON.ARTICLE_LIST')}
      aria-expanded={isOpen}
      onClick={() => {
        setAskedFor(!isOpen)
        void isShown.set(!isOpen)
      }}
    />
  )
  return (
    <ResizableArea
      className={css.area}
      direction="vertical"
      handles="top"
      size={isOpen ? size.value : { height: `${FOLDED}rem` }}
      minHeight={isOpen ? '8.5rem' : `${FOLDED}rem`}
      maxHeight={1000}
      onResize={({ height }) => {
        // A click on the edge of the folded list draws nothing up.
        if (!height || (!isOpen && height <= remToPx(FOLDED))) return
        void size.set({ height })
        if (!isOpen) void isShown.set(true)
      }}
    >
      {isOpen ? <ArticleTable {...props} toggle={toggle} autoFocus={isAskedFor} /> : toggle}
    </ResizableArea>
  )
}
