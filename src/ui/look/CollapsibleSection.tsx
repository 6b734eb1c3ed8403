import { type ReactNode, type Ref, useEffect, useEffectEvent, useId, useState } from 'react'
import { TextEditorToolbarProvider, useToolbarToggleAction } from '../fields/editorToolbar.tsx'
import css from './CollapsibleSection.module.css'
import { ChevronDownIcon } from './icons.tsx'

interface CollapsibleSectionProps {
  title?: ReactNode
  /** Shown after the title in the header. */
  headerBar?: ReactNode
  withToggleButton?: boolean
  defaultOpen?: boolean
  onToggled?: (open: boolean) => void
  topIndent?: boolean
  rightIndent?: boolean
  grid?: boolean
  className?: string
  headerClassName?: string
  /** Adds a button that shows and hides the toolbars of the text editors inside. */
  editorToolbarAction?: boolean
  collapseContainerStyles?: string
  ref?: Ref<HTMLElement>
  children: ReactNode
}

/** A collapsible section of a form or page. Its fields stay mounted, so the form keeps their values. */
export function CollapsibleSection({
  title,
  headerBar,
  withToggleButton = true,
  defaultOpen = false,
  onToggled,
  topIndent,
  rightIndent,
  grid,
  className = '',
  headerClassName = '',
  editorToolbarAction,
  collapseContainerStyles = '',
  ref,
  children,
}: CollapsibleSectionProps) {
  const id = useId()
  const [open, setOpen] = useState(defaultOpen)
  const [givenOpen, setGivenOpen] = useState(defaultOpen)
  if (givenOpen !== defaultOpen) {
    setGivenOpen(defaultOpen)
    setOpen(defaultOpen)
  }
  const toolbar = useToolbarToggleAction(true)
  const toggled = useEffectEvent((now: boolean) => onToggled?.(now))
  useEffect(() => {
    toggled(open)
  }, [open])
  return (
    <section
      ref={ref}
      className={`${css.section} ${className}`}
      aria-labelledby={title ? `${id}-title` : undefined}
      data-top={topIndent ? '' : undefined}
      data-right={rightIndent ? '' : undefined}
      data-grid={grid ? '' : undefined}
    >
      {(title || headerBar || editorToolbarAction) && (
        <header className={`${css.head} ${headerClassName}`}>
          {withToggleButton ? (
            <button
              type="button"
              id={`${id}-title`}
              className={css.title}
              aria-expanded={open}
              aria-controls={id}
              onClick={() => setOpen(!open)}
            >
              <ChevronDownIcon className={css.chevron} />
              {title}
            </button>
          ) : (
            <h3 id={`${id}-title`} className={css.title}>
              {title}
            </h3>
          )}
          {editorToolbarAction && toolbar.actions}
          {headerBar && <div className={css.bar}>{headerBar}</div>}
        </header>
      )}
      <div id={id} className={`${css.body} ${collapseContainerStyles}`} hidden={!open}>
        {editorToolbarAction ? (
          <TextEditorToolbarProvider hideToolbar={toolbar.hideToolbar}>{children}</TextEditorToolbarProvider>
        ) : (
          children
        )}
      </div>
    </section>
  )
}
