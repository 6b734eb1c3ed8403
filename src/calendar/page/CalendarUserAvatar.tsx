import type { ComponentProps } from 'react'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { useUserAppearance } from './calendarSettings.ts'

interface Props extends Omit<ComponentProps<typeof UserAvatar>, 'appearance'> {
  /** Rooms and things have no pictures. */
  isResource?: boolean
}

/** A colleague or a thing as the user wants to see them in the calendar. */
export function CalendarUserAvatar({ isResource, ...avatar }: Props) {
  const showsPicture = useUserAppearance().value === 'Avatar' && !isResource
  return <UserAvatar {...avatar} appearance={showsPicture ? 'avatar' : 'initials'} />
}
