import { createDragDropManager } from 'dnd-core'
import { HTML5Backend } from 'react-dnd-html5-backend'
import { dragging } from './draggingContext.ts'

export { useDrag, useDragLayer, useDrop, type XYCoord } from 'react-dnd'

dragging.dragDropManager = createDragDropManager(HTML5Backend, window)
