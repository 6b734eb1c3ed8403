import css from './CenteredLoader.module.css'
import { Spinner } from './Spinner.tsx'

/** Fills its place until the content has arrived. */
export function CenteredLoader() {
  return (
    <div className={css.place}>
      <Spinner />
    </div>
  )
}
