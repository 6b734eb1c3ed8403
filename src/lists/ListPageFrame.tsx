import type { ReactNode } from 'react'
import { trackEvent } from '../core/analytics.ts'
import { useListPageHeaderSlot } from '../tables/view/listPageHeaderSlot.tsx'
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

export function ListPageFrame({ title, closeUrl, entity, analyticsEntryPoint, children }: Props) {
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
        <div className={css.slot}>{useListPageHeaderSlot()}</div>
      </header>
      <div className={css.body}>{children}</div>
    </div>
  )
}
