import { type ReactNode, startTransition, useEffect } from 'react'
import { StackHeader } from '../../ui/stack/StackHeader.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import css from './MaskHeader.module.css'

interface MaskPageHeaderProps {
  title?: string
  /** The record's name. */
  subTitle?: string
  /** What later views call this one. */
  breadcrumbTitle?: string
  /** To the right of the title, for example the buttons of a form. */
  breadcrumbsChildren?: ReactNode
  tabs?: ReactNode
  /** Below the tabs. */
  children?: ReactNode
  hideBreadcrumbs?: boolean
}

/** The head of a form, a settings page or a list in a view stack. What it is called becomes the name of its view. */
export function MaskPageHeader({
  title,
  subTitle,
  breadcrumbTitle,
  breadcrumbsChildren,
  tabs,
  children,
  hideBreadcrumbs,
}: MaskPageHeaderProps) {
  const { stack, currentStackIndex, viewIndex, viewStackItem, updateCurrent, goBack, close } = useHistoryStack()
  const isCurrent = viewIndex === undefined || viewIndex === currentStackIndex
  useEffect(() => {
    if (!isCurrent) return
    const given = Object.entries({ title, subTitle, breadcrumbTitle }).filter(([, text]) => text)
    // Later views and screen readers ask for it; nobody waits for it.
    startTransition(() =>
      updateCurrent((item) =>
        given.every(([name, text]) => item[name] === text) ? item : { ...item, ...Object.fromEntries(given) },
      ),
    )
  }, [isCurrent, title, subTitle, breadcrumbTitle, updateCurrent])

  return (
    <div className={css.head}>
      <div className={css.line} data-later={viewIndex ? '' : undefined}>
        <StackHeader
          stack={stack}
          current={{ view: null, ...viewStackItem, ...(title && { title }), ...(subTitle && { subTitle }) }}
          currentIndex={viewIndex ?? currentStackIndex}
          goBack={(index) => void goBack(index)}
          close={() => void close()}
          hideBreadcrumbs={hideBreadcrumbs}
          classes={{ root: css.title }}
        />
        {breadcrumbsChildren}
      </div>
      {tabs}
      {children}
    </div>
  )
}
