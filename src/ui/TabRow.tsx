import css from './TabRow.module.css'

interface Props<Id extends string> {
  items: readonly { id: Id; name: string }[]
  value: Id | undefined
  onChange: (id: Id) => void
  /** Among other tools: lower, and only the chosen one is bold. */
  isSmall?: boolean
  className?: string
  'aria-label'?: string
}

/** A few words in a row, one of which says what is shown below. */
export function TabRow<Id extends string>({ items, value, onChange, isSmall, className = '', ...row }: Props<Id>) {
  return (
    <div role="tablist" className={`${css.row} ${className}`} data-small={isSmall || undefined} {...row}>
      {items.map(({ id, name }) => (
        <button key={id} type="button" role="tab" aria-selected={id === value} onClick={() => onChange(id)}>
          {name}
        </button>
      ))}
    </div>
  )
}
