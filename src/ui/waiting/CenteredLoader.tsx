import css from './CenteredLoader.module.css'
import { Spinner } from './Spinner.tsx'

/** A spinner in the middle of its container. */
export function CenteredLoader() {
  return (
    <div className={css.place}>
      <Spinner />
    </div>
  )
}
