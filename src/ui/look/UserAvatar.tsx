import { LockKeyhole } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useAuthenticatedObjectUrl } from '../../data/fileContent.ts'
import { type KnownUser, useUsersContext } from '../../data/users.tsx'
import { remToPx } from '../../lib/dom.ts'
import css from './Avatar.module.css'
import { Avatar, type AvatarSize, avatarSizes } from './Avatar.tsx'

interface Props {
  userId?: number | string | null
  size?: AvatarSize
  withBorder?: boolean
  /** "initials" never shows the picture. */
  appearance?: 'avatar' | 'initials'
  /** The user has locked the record beside which the avatar is shown. */
  locked?: boolean
}

/** The avatar of a user: their picture, or their initials in a colour that is the same on every screen. */
export function UserAvatar({ userId, locked, ...look }: Props) {
  if (!userId) return null
  if (!locked) return <UserBadge userId={userId} {...look} />
  return (
    <div className={css.locker}>
      <UserBadge userId={userId} {...look} />
      <span className={css.lock}>
        <LockKeyhole size={10} aria-hidden />
      </span>
    </div>
  )
}

function UserBadge({ userId, size = 'l', withBorder, appearance = 'avatar' }: Omit<Props, 'locked'>) {
  const user = useUsersContext().usersById.get(Number(userId))
  const address = appearance === 'avatar' ? pictureAddress(user?.avatarUrl, size) : undefined
  const look = { ...(user && lookOf(user)), size, withBorder }
  return address ? <PictureAvatar address={address} {...look} /> : <Avatar {...look} />
}

const shadeOf = (userId: number | string) => (Number(userId) % 9) + 1
/** The colour of a user, the same on every screen. */
export const userColor = (userId: number | string) => `var(--userShade${shadeOf(userId)})`

function lookOf({ id, shortName, firstName, lastName, displayName }: KnownUser) {
  return {
    shortName: shortName?.trim() ? shortName : `${firstName?.[0] ?? ''}${lastName?.[0] ?? ''}`,
    title: displayName ?? '',
    // The same hue in a calm tone, so that avatars draw less attention than the records beside them.
    bgColor: `oklch(from ${userColor(id)} var(--calm))`,
    fontColor: 'var(--ink)',
  }
}

function PictureAvatar({ address, ...look }: { address: string } & ComponentProps<typeof Avatar>) {
  return <Avatar {...look} src={useAuthenticatedObjectUrl(address) ?? undefined} />
}

/**
 * Requests the picture in twice the displayed size. Returns undefined if the user has none, because the server would
 * send a placeholder.
 */
function pictureAddress(avatarUrl: string | null | undefined, size: AvatarSize) {
  if (!avatarUrl || !URL.canParse(avatarUrl)) return undefined
  const address = new URL(avatarUrl)
  const pixels = String(2 * devicePixelRatio * remToPx(avatarSizes[size]))
  address.searchParams.set('newHeight', pixels)
  address.searchParams.set('newWidth', pixels)
  address.searchParams.set('useDefaultImage', 'false')
  return address.href
}
