import { Avatar } from '../ui/look/Avatar.tsx'
import { NameAvatar } from '../ui/look/NameAvatar.tsx'
import { UserAvatar } from '../ui/look/UserAvatar.tsx'
import type { CellProps } from './columns.ts'
import css from './grid/cells.module.css'

/** The picture of a user, or the first letters of any other name, for example a customer's. */
export function UserIconCell({ value, column, placeholder }: CellProps<number | string | null>) {
  if (value === null || value === undefined || value === '') return placeholder ? <Avatar placeholder /> : null
  if (typeof value === 'string' && Number.isNaN(Number(value))) return <NameAvatar name={value} />
  const { locked } = column.cellParams ?? {}
  if (!locked) return <UserAvatar userId={value} />
  return (
    <div className={css.avatars}>
      <UserAvatar userId={value} locked size="m" />
    </div>
  )
}
