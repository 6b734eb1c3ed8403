import type { ComponentProps } from 'react'
import { UserAvatar } from '../../ui/look/UserAvatar.tsx'
import { useUserAppearance } from './calendarSettings.ts'

interface Props extends Omit<ComponentProps<typeof UserAvatar>, 'appearance'> {
  /** Resources have no pictures. */
  isResource?: boolean
}

/** The avatar of a user or resource, with the picture or the initials as set in the calendar's settings. */
export function CalendarUserAvatar({ isResource, ...avatar }: Props) {
  const showsPicture = useUserAppearance().value === 'Avatar' && !isResource
  return <UserAvatar {...avatar} appearance={showsPicture ? 'avatar' : 'initials'} />
}
