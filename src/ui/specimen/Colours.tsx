import { themeToken } from '../theme.tsx'
import css from './Specimen.module.css'

const tokens = [
  ...['brand01', 'brand02', 'brand03', 'topBarBg', 'text01', 'text02', 'text03', 'textInverse'],
  ...['ui01', 'ui02', 'ui03', 'ui04', 'ui05', 'ui06', 'ui07', 'ui08', 'uiInput', 'hoverRow'],
  ...['success', 'alert', 'error', 'errorLight', 'purple'],
  ...Array.from({ length: 9 }, (_, index) => `userShade${index + 1}`),
  ...Array.from({ length: 6 }, (_, index) => `bgShade${index + 1}`),
]

export function Colours() {
  return (
    <div className={css.colours}>
      {tokens.map((token) => (
        <span key={token} title={themeToken(token)}>
          <span className={css.colour} style={{ background: `var(--${token})` }} />
          {token}
        </span>
      ))}
    </div>
  )
}
