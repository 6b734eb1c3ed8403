import { type ReactNode, useState } from 'react'
import { trackEvent } from '../core/analytics.ts'
import { PageHeadContext } from '../tables/view/pageHead.tsx'
import { PageBackButton } from '../ui/buttons/PageBackButton.tsx'
import page from '../ui/look/page.module.css'
import text from '../ui/look/text.module.css'
import css from './ListPageFrame.module.css'

interface Props {
  title: string
  /** The target of the back button if the user has opened this page directly. Without it there is no button. */
  closeUrl?: string
  entity: string
  analyticsEntryPoint?: string
  children?: ReactNode
}

/** A page whose header also holds the toolbar of its list. */
export function ListPageFrame({ title, closeUrl, entity, analyticsEntryPoint, children }: Props) {
  const [tools, setTools] = useState<HTMLElement | null>(null)
  return (
    <div className={page.page} data-test-id="list-page-wrapper">
      <header className={`${page.head} ${css.head}`}>
        {closeUrl && (
          <PageBackButton
            href={closeUrl}
            onLeave={() => trackEvent('CloseList', { name: entity, entryPoint: analyticsEntryPoint })}
          />
        )}
        <h1 className={`${text.heading3} ${text.ellipsis}`}>{title}</h1>
        <div ref={setTools} className={css.tools} />
      </header>
      <PageHeadContext value={tools}>
        <div className={css.body}>{children}</div>
      </PageHeadContext>
    </div>
  )
}
