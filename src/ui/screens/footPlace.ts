import { createContext } from 'react'

/** The place in the foot of a preview on a phone for the field that users need most there, such as the comment. */
export const FootPlace = createContext<HTMLElement | null>(null)
