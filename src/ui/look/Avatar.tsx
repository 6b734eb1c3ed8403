import { UserRound } from 'lucide-react'
import { useState } from 'react'
import css from './Avatar.module.css'

/** Diameters in rem. Avatar.module.css contains the same values. */
export const avatarSizes = { m: 1.5, l: 2, 'l-bold': 2, xl: 3, xxl: 4, xxxl: 8 } as const
export type AvatarSize = keyof typeof avatarSizes

interface Props {
  shortName?: string
  src?: string
  size?: AvatarSize
  bgColor?: string
  fontColor?: string
  withBorder?: boolean
  /** Shows a generic icon instead of the initials. */
  placeholder?: boolean
  title?: string
  /** Companies are square, people are round. */
  isSquare?: boolean
}

/** A round picture; the initials until it has loaded, or if there is none. */
export function Avatar({ shortName, src, size = 'l', bgColor, fontColor, title, ...shape }: Props) {
  const { withBorder, placeholder, isSquare } = shape
  const [broken, setBroken] = useState<string>()
  return (
    <span
      className={css.avatar}
      data-size={size}
      data-bordered={withBorder ? '' : undefined}
      data-square={isSquare ? '' : undefined}
      style={placeholder ? undefined : { background: bgColor, color: fontColor, borderColor: bgColor }}
      title={title}
    >
      {src && src !== broken ? (
        <img className={css.picture} src={src} alt={title ?? shortName ?? ''} onError={() => setBroken(src)} />
      ) : placeholder ? (
        <UserRound size="60%" aria-hidden />
      ) : (
        shortName
      )}
    </span>
  )
}
