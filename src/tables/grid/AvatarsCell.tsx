import { useIsScreenFrom } from '../../lib/dom.ts'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { Avatar } from '../../ui/look/Avatar.tsx'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import type { CellProps } from '../columns.ts'
import css from './cells.module.css'

interface Attendee {
  user?: { id: number; displayName: string } | null
  contact?: { displayName: string } | null
}

/** The attendees of an appointment: the first few users and the number of the others. */
export function AvatarsCell({ row }: CellProps) {
  const isWide = useIsScreenFrom('xl')
  const attendees: Attendee[] = row.original.appointmentAttendeeList ?? []
  const users = attendees.flatMap(({ user }) => user ?? [])
  const contacts = attendees.flatMap(({ user, contact }) => (user ? [] : [contact?.displayName]))
  const shown = users.slice(0, isWide ? 3 : 1)
  const others = attendees.length - shown.length
  const names = [...users.map(({ displayName }) => displayName), ...contacts].filter(Boolean).join(', ')
  return (
    <Tooltip title={names}>
      <span className={css.avatars}>
        {shown.map(({ id }) => (
          <UserAvatar key={id} userId={id} size="l-bold" />
        ))}
        {others > 0 && (
          <Avatar shortName={`+${others}`} size="l-bold" bgColor="var(--fill)" fontColor="var(--ink-quiet)" />
        )}
      </span>
    </Tooltip>
  )
}
