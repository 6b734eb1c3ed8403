import type { ComponentProps, KeyboardEvent } from 'react'
import css from './TabRow.module.css'

interface Props<Id extends string> {
  items: readonly { id: Id; name: string; errors?: number }[]
  value: Id | undefined
  onChange: (id: Id) => void
  /** For toolbars: lower, and only the selected tab is bold. */
  isSmall?: boolean
  className?: string
  'aria-label'?: string
}

/** A row of tabs with text labels. */
export function TabRow<Id extends string>({ items, value, onChange, ...row }: Props<Id>) {
  return (
    <TabList {...row}>
      {items.map(({ id, name, errors }) => (
        <TabButton key={id} isChosen={id === value} errors={errors} onClick={() => onChange(id)}>
          {name}
        </TabButton>
      ))}
    </TabList>
  )
}

/**
 * The row alone, for tabs with custom content. Only the selected tab is in the tab order; arrow keys reach the others.
 */
export const TabList = ({ isSmall, className = '', ...row }: ComponentProps<'div'> & { isSmall?: boolean }) => (
  <div
    role="tablist"
    className={`${css.row} ${className}`}
    data-small={isSmall || undefined}
    onKeyDown={focusNeighbour}
    {...row}
  />
)

interface TabButtonProps extends ComponentProps<'button'> {
  isChosen: boolean
  /** The number of invalid fields on the tab. */
  errors?: number
}

export const TabButton = ({ isChosen, errors = 0, children, ...button }: TabButtonProps) => (
  <button
    type="button"
    role="tab"
    aria-selected={isChosen}
    tabIndex={isChosen ? 0 : -1}
    data-invalid={errors > 0 || undefined}
    {...button}
  >
    {children}
    {errors > 0 && <span className={css.badge}>{errors}</span>}
  </button>
)

function focusNeighbour({ key, target, currentTarget }: KeyboardEvent) {
  const step = { ArrowRight: 1, ArrowLeft: -1 }[key]
  if (!step) return
  const tabs = [...currentTarget.querySelectorAll<HTMLElement>('[role=tab]:enabled')]
  tabs.at((tabs.indexOf(target as HTMLElement) + step) % tabs.length)?.focus()
}
