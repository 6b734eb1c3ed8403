import type { Screens } from '../ui/screens.tsx'

/** The edit form of each entity, loaded when it first opens. */
export const masks: Screens['masks'] = {}
