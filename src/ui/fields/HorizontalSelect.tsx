import type { ComponentType, CSSProperties } from 'react'
import { Tooltip } from '../layers/Tooltip.tsx'
import css from './HorizontalSelect.module.css'

interface Props<Value extends string | number> {
  items: { value: Value; Icon: ComponentType<{ size?: number }>; title?: string }[]
  value: Value
  onClick: (value: Value) => void
}

/** A row of icons, one of which is chosen. */
export function HorizontalSelect<Value extends string | number>({ items, value, onClick }: Props<Value>) {
  const chosen = items.findIndex((item) => item.value === value)
  return (
    <div className={css.row} style={{ '--chosen': Math.max(chosen, 0) } as CSSProperties}>
      {items.map(({ value: own, Icon, title }, index) => (
        <Tooltip key={own} title={title}>
          <button
            type="button"
            className={css.item}
            aria-label={title}
            aria-pressed={index === chosen}
            onClick={() => onClick(own)}
          >
            <Icon size={20} />
          </button>
        </Tooltip>
      ))}
    </div>
  )
}
