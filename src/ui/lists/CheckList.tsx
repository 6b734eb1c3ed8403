import type { CSSProperties, ReactNode } from 'react'
import { Checkbox } from '../fields/Checkbox.tsx'
import text from '../look/text.module.css'
import css from './CheckList.module.css'

interface Item {
  id: number | string
  name: string
}

interface Props<T extends Item> {
  all: T[]
  value: T[]
  onChange: (value: T[]) => void
  hideCheckboxs?: boolean
  renderIndicator?: (id: T['id']) => ReactNode
  renderSideElementOnHover?: (id: T['id']) => ReactNode
  /** The style of each row. */
  style?: CSSProperties
}

/** A list of names to select. The checkbox adds or removes one; a click on the name selects only that one. */
export function CheckList<T extends Item>({
  all,
  value,
  onChange,
  hideCheckboxs,
  renderIndicator,
  renderSideElementOnHover,
  style,
}: Props<T>) {
  const chosen = new Set(value.map(({ id }) => id))
  const toggle = (item: T) =>
    onChange(chosen.has(item.id) ? value.filter(({ id }) => id !== item.id) : [...value, item])
  return (
    <div className={css.list}>
      <ul className={css.rows}>
        {all.map((item) => (
          <li
            key={item.id}
            className={css.row}
            style={style}
            aria-current={(hideCheckboxs && chosen.has(item.id)) || undefined}
          >
            {!hideCheckboxs && (
              <Checkbox checked={chosen.has(item.id)} aria-label={item.name} onChange={() => toggle(item)} />
            )}
            <button
              type="button"
              className={`${css.name} ${text.ellipsis}`}
              title={item.name}
              onClick={() => onChange([item])}
            >
              {item.name}
            </button>
            {renderSideElementOnHover && <span className={css.side}>{renderSideElementOnHover(item.id)}</span>}
            {renderIndicator?.(item.id)}
          </li>
        ))}
      </ul>
    </div>
  )
}
