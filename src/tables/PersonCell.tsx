import { UserAvatar } from '../ui/look/UserAvatar.tsx'
import css from './PersonCell.module.css'
import type { CellProps } from './schema.ts'

/** A user's picture and name. */
export const PersonCell = ({ value }: Pick<CellProps, 'value'>) =>
  value && (
    <span className={css.person}>
      <UserAvatar userId={value.id} size="m" />
      {value.displayName}
    </span>
  )
