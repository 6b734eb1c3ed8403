import { type ReactNode, useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { tabStops } from '../../lib/dom.ts'
import { openByTyping } from '../fields/fieldEntry.ts'
import css from './CollapsibleSection.module.css'
import { ChevronDownIcon } from './icons.tsx'

interface CollapsibleSectionProps {
  title?: ReactNode
  /** Shown after the title in the header. */
  headerBar?: ReactNode
  withToggleButton?: boolean
  defaultOpen?: boolean
  onToggled?: (open: boolean) => void
  className?: string
  headerClassName?: string
  collapseContainerStyles?: string
  children: ReactNode
}

/** A collapsible section of a form or page. Its fields stay mounted, so the form keeps their values. */
export function CollapsibleSection({
  title,
  headerBar,
  withToggleButton = true,
  defaultOpen = false,
  onToggled,
  className = '',
  headerClassName = '',
  collapseContainerStyles = '',
  children,
}: CollapsibleSectionProps) {
  const id = useId()
  const body = useRef<HTMLDivElement>(null)
  const isClicked = useRef(false)
  const [open, setOpen] = useState(defaultOpen)
  const [givenOpen, setGivenOpen] = useState(defaultOpen)
  if (givenOpen !== defaultOpen) {
    setGivenOpen(defaultOpen)
    setOpen(defaultOpen)
  }
  const toggled = useEffectEvent((now: boolean) => onToggled?.(now))
  useEffect(() => {
    toggled(open)
  }, [open])
  return (
    <section className={`${css.section} ${className}`} aria-labelledby={title ? `${id}-title` : undefined}>
      {(title || headerBar) && (
        <header className={`${css.head} ${headerClassName}`}>
          {withToggleButton ? (
            <button
              ref={(button) => {
                // In a form, Tab goes from field to field: a blank that is typed on the title would hide the fields.
                if (button) button.tabIndex = open && button.form ? -1 : 0
              }}
              type="button"
              id={`${id}-title`}
              className={css.title}
              aria-expanded={open}
              aria-controls={id}
              onClick={({ detail }) => {
                isClicked.current = detail > 0
                setOpen(!open)
              }}
              onBlur={() => {
                isClicked.current = false
              }}
              onKeyDown={(event) => {
                // In a form, users type on the title because they take it for the next field.
                if (event.currentTarget.form)
                  openByTyping(event, () => enter(() => setOpen(true), body.current, isClicked.current))
              }}
            >
              <ChevronDownIcon className={css.chevron} />
              {title}
            </button>
          ) : (
            <h3 id={`${id}-title`} className={css.title}>
              {title}
            </h3>
          )}
          {headerBar && <div className={css.bar}>{headerBar}</div>}
        </header>
      )}
      <div ref={body} id={id} className={`${css.body} ${collapseContainerStyles}`} hidden={!open}>
        {children}
      </div>
    </section>
  )
}

/**
 * Selects the text of the first field, as Tab does. After a click on the title, the user may mean any of the fields, so
 * that none of their texts is replaced.
 */
function enter(open: () => void, body: HTMLElement | null, isClicked: boolean) {
  flushSync(open)
  const stops = tabStops(body)
  const first = (isClicked && stops.find((stop) => isText(stop) && !stop.value)) || stops[0]
  first?.focus()
  if (isText(first)) first.setSelectionRange(isClicked ? first.value.length : 0, first.value.length)
}

const isText = (element: HTMLElement | undefined): element is HTMLInputElement | HTMLTextAreaElement =>
  element instanceof HTMLTextAreaElement || (element instanceof HTMLInputElement && element.type === 'text')
