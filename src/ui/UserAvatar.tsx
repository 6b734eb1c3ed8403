import { LockKeyhole } from 'lucide-react'
import css from './Avatar.module.css'
import { Avatar, type AvatarSize } from './Avatar.tsx'
import { useUserAvatars } from './UserAvatarProvider.tsx'

interface Props {
  userId?: number | string | null
  size?: AvatarSize
  withBorder?: boolean
  /** "initials" never shows the picture. */
  appearance?: 'avatar' | 'initials'
  /** The user holds the lock of the record at which he is shown. */
  locked?: boolean
}

/** A user as everybody knows him: the same colour and initials on every screen, or his picture. */
export function UserAvatar({ userId, locked, ...look }: Props) {
  if (!userId) return null
  if (!locked) return <UserBadge userId={userId} {...look} />
  return (
    <div className={css.locker}>
      <UserBadge userId={userId} {...look} />
      <span className={css.lock}>
        <LockKeyhole size={12} aria-hidden />
      </span>
    </div>
  )
}

function UserBadge({ userId, size = 'l', withBorder }: Omit<Props, 'locked'>) {
  const user = useUserAvatars().get(Number(userId))
  return (
    <Avatar
      shortName={user?.shortName}
      title={user?.displayName}
      size={size}
      withBorder={withBorder}
      bgColor={user && `var(--${user.shade})`}
      fontColor={user && `var(--${user.fontColor})`}
    />
  )
}
