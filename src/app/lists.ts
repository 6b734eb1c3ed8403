import type { Screens } from '../ui/screens.tsx'

/** The list of each entity, loaded when it first opens. */
export const lists: Screens['lists'] = {}
