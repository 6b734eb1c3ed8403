import type { DndContextType } from 'react-dnd'

/** `dragging.ts` sets the manager. So the library loads with the first part that users can drag, after the home page. */
export const dragging: DndContextType = { dragDropManager: undefined }
