import { Avatar } from '../ui/look/Avatar.tsx'
import { UserAvatar } from '../ui/look/UserAvatar.tsx'
import type { CellProps } from './schema.ts'

/** A user by his picture; a name, such as a customer's, by its first letters. */
export function UserIconCell({ value, column, placeholder }: CellProps<number | string | null>) {
  if (value === null || value === undefined || value === '') return placeholder ? <Avatar placeholder /> : null
  if (typeof value === 'string' && Number.isNaN(Number(value)))
    return <Avatar shortName={value.slice(0, 2)} bgColor={colourOf(value)} fontColor="var(--ink)" />
  const { locked } = column.cellParams ?? {}
  return <UserAvatar userId={value} locked={locked} size={locked ? 'm' : undefined} />
}

/** One of the light colours of users, always the same for a name. */
function colourOf(name: string) {
  const sum = new TextEncoder().encode(name).reduce((sum, byte) => sum + byte, 0)
  return `var(--userShade${(sum % 5) * 2 + 1})`
}
