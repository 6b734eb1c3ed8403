import { useMemo } from 'react'
import { useUsersContext } from '../../data/users.tsx'
import { parseStoredMentions } from './mentions.ts'

/** The HTML of a stored text with the current names of mentioned colleagues. */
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
