import { createContext, type ReactNode, useMemo } from 'react'
import { useRequired } from '../lib/useRequired.ts'
import css from './EntityPickerTabBar.module.css'

type Value = string | number

interface TabBar<V extends Value = Value> {
  value: V
  onChange: (value: V) => void
}

const EntityPickerTabContext = createContext<TabBar | null>(null)

/** The tabs of a picker or list. */
export function EntityPickerTabBar<V extends Value>({
  value,
  onChange,
  children,
}: TabBar<V> & { children: ReactNode }) {
  const bar = useMemo(() => ({ value, onChange: onChange as TabBar['onChange'] }), [value, onChange])
  return (
    <EntityPickerTabContext value={bar}>
      <div role="tablist" className={css.bar}>
        {children}
      </div>
    </EntityPickerTabContext>
  )
}

interface TabProps {
  value: Value
  children: ReactNode
  disabled?: boolean
}

export function EntityPickerTab({ value, children, disabled }: TabProps) {
  const bar = useRequired(EntityPickerTabContext, '<EntityPickerTab> must be used inside <EntityPickerTabBar>')
  return (
    <button
      type="button"
      role="tab"
      aria-selected={bar.value === value}
      disabled={disabled}
      className={css.tab}
      onClick={(event) => {
        event.stopPropagation()
        if (bar.value !== value) bar.onChange(value)
      }}
    >
      {children}
    </button>
  )
}
