import { useMemo } from 'react'
import { useUsersContext } from '../../data/users.tsx'
import { parseStoredMentions } from './mentions.ts'

/** The HTML of a stored text in which each colleague has his present name. */
export function useShownMentions(html: string) {
  const { usersById } = useUsersContext()
  return useMemo(
    () =>
      parseStoredMentions(html, ({ id }) => {
        const name = usersById.get(Number(id))?.displayName
        return name ? { text: name } : undefined
      }),
    [html, usersById],
  )
}
