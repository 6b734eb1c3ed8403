import { ComingValue } from '../waiting/Coming.tsx'
import css from './RecordTitle.module.css'

interface Props {
  /** What it is, for example "Customer". */
  kind: string
  /** The record's name. New records have none. */
  name?: string
  /** The name is still loading. */
  isComing?: boolean
}

/** The content of a heading: the name of a record, with its kind small above it. */
export const RecordTitle = ({ kind, name, isComing }: Props) => (
  <span className={css.record} data-named={name || isComing ? '' : undefined}>
    <span title={kind}>{kind}</span>
    {name ? (
      <span title={name}>{name.split('\n', 1)[0]}</span>
    ) : (
      isComing && (
        <span data-coming>
          <ComingValue width="14rem" />
        </span>
      )
    )}
  </span>
)
