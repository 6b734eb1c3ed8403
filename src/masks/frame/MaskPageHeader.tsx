import { type ReactNode, startTransition, useEffect } from 'react'
import { StackHeader } from '../../ui/stack/StackHeader.tsx'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import css from './MaskHeader.module.css'

interface MaskPageHeaderProps {
  title?: string
  /** The name of the record. */
  subTitle?: string
  /** The name of this view in the breadcrumbs of later views. */
  breadcrumbTitle?: string
  /** Shown at the right of the title, for example the buttons of a form. */
  breadcrumbsChildren?: ReactNode
  tabs?: ReactNode
  /** Shown below the tabs. */
  children?: ReactNode
  hideBreadcrumbs?: boolean
}

/** The header of a form, settings page or list in a view stack. Its title is also the name of the view. */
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
    // A transition, because only later views and screen readers need the names.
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
          heading="h3"
          hideBreadcrumbs={hideBreadcrumbs}
          className={css.title}
        />
        {breadcrumbsChildren}
      </div>
      {tabs}
      {children}
    </div>
  )
}
