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
  /** Receives an article with its `articlePositionFields`. */
  onAdd: (article: AnyRecord) => void
  /** Receives the name of an article group, which becomes a title position. */
  onAddTitle: (text: string) => void
}

/** The height of the collapsed list, in rem. */
const FOLDED = 3.25

const ArticleTable = lazyImport(() => import('./ArticleTable.tsx'), 'ArticleTable')

/** The list of all articles below the positions, collapsed until the user opens it or drags its edge up. */
export function ArticleList(props: ArticleListProps) {
  const t = useT()
  const isShown = useSetting(SettingsCatalogue.erpShowArticle())
  const size = useSetting(SettingsCatalogue.erpArticleSize())
  // The search takes the focus only when the user opens the list, not when it was left open last time.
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
      // In a low window some positions stay in sight.
      maxHeight="min(1000px, 100% - 16rem)"
      onResize={({ height }) => {
        // A click on the edge of the collapsed list must not open it; only dragging does.
        if (!height || (!isOpen && height <= remToPx(FOLDED))) return
        void size.set({ height })
        if (!isOpen) void isShown.set(true)
      }}
    >
      {isOpen ? <ArticleTable {...props} toggle={toggle} autoFocus={isAskedFor} /> : toggle}
    </ResizableArea>
  )
}
