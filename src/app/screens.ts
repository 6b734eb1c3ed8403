import type { Screens } from '../ui/screens.tsx'
import { lists } from './lists.ts'
import { MaskPlaceholder, masks } from './masks.ts'
import { recordPath, startPath } from './routes.tsx'

export const screens: Screens = { masks, MaskPlaceholder, lists, startPath, recordPath }
