import { UserAvatar } from '../ui/look/UserAvatar.tsx'
import type { CellProps } from './columns.ts'
import css from './PersonCell.module.css'

/** A user's picture and name. */
export const PersonCell = ({ value }: Pick<CellProps, 'value'>) =>
  value && (
    <span className={css.person}>
      <UserAvatar userId={value.id} size="m" />
      {value.displayName}
    </span>
  )
