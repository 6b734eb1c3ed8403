import type { Screens } from '../ui/screens.tsx'
import { lists } from './lists.ts'
import { MaskPlaceholder, masks } from './masks.ts'
import { recordPath, startPath } from './paths.ts'

export const screens: Screens = { masks, MaskPlaceholder, lists, startPath, recordPath }
