import css from './field.module.css'

export function RequiredMark() {
  return (
    <span className={css.required} aria-hidden>
      *
    </span>
  )
}
