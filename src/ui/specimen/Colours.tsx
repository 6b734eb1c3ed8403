import source from '../look/tokens.css?raw'
import css from './Specimen.module.css'

const colours = new Set(
  [...source.matchAll(/--([\w-]+):\s*(?:#|var|rgb|hsl|oklch|color-mix|light-dark)/g)].map(([, name]) => name!),
)

export function Colours() {
  return (
    <div className={css.colours}>
      {[...colours].map((name) => (
        <span key={name}>
          <span className={css.colour} style={{ background: `var(--${name})` }} />
          {name}
        </span>
      ))}
    </div>
  )
}
