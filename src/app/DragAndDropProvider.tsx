import type { ReactNode } from 'react'
import { DndContext } from 'react-dnd'
import { dragging } from '../lib/draggingContext.ts'

export const DragAndDropProvider = ({ children }: { children: ReactNode }) => (
  <DndContext value={dragging}>{children}</DndContext>
)
