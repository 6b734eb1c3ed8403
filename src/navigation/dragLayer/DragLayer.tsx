import { type ComponentType, useEffect, useState } from 'react'
import { NativeTypes } from 'react-dnd-html5-backend'
import { useActivePathname } from '../../core/tenant.tsx'
import { entityName } from '../../i18n/texts.ts'
import { useDragLayer } from '../../lib/dragging.ts'
import { DragItemType, type FileCardDragItem } from '../../tables/grid/dragItems.ts'
import { Loadable, lazyImport } from '../../ui/waiting/lazy.tsx'
import { everything } from '../favorites/dragging.ts'
import css from './DragLayer.module.css'

const HtmlDropZones = Loadable(lazyImport(() => import('./HtmlDropZones.tsx'), 'HtmlDropZones'))

/** Pages on which a dropped text can become a new customer or supplier. */
const isHtmlDropPage = (path: string) => /^\/(suppliers|customers|projects|home|more)\/?$/.test(path)

/** Draws the dragged element under the pointer, and the drop zones for texts. */
export function DragLayer() {
  const { activePathname } = useActivePathname()
  const isOwn = useIsOwnDrag()
  const { type, item, pointer } = useDragLayer((monitor) => ({
    type: monitor.getItemType(),
    item: monitor.getItem(),
    pointer: monitor.isDragging() ? monitor.getClientOffset() : null,
  }))
  if (type === NativeTypes.HTML && !isOwn && isHtmlDropPage(activePathname)) return <HtmlDropZones />
  const Preview = previews[String(type)]
  if (!pointer || !Preview) return null
  return (
    <div className={css.layer}>
      <div className={css.pointer} style={{ translate: `${pointer.x}px ${pointer.y}px` }}>
        <Preview {...item} />
      </div>
    </div>
  )
}

const LinkDragPreview = ({ name }: { name: string }) => <span className={css.link}>{name}</span>

const FileCardDragPreview = ({ entity, number }: FileCardDragItem) => (
  <div className={css.document}>
    <strong>{entityName(entity)}</strong>
    {String(number ?? '')}
  </div>
)

const previews: Partial<Record<string, ComponentType<any>>> = {
  ...Object.fromEntries(everything.map((type) => [type, LinkDragPreview])),
  [DragItemType.FILE_CARD]: FileCardDragPreview,
}

/** Whether the user drags something from this page, which needs no drop zones. */
function useIsOwnDrag() {
  const [isOwn, setOwn] = useState(false)
  useEffect(() => {
    const begin = () => {
      setOwn(true)
      // There are no pointer events during a drag, except that Firefox still reports a move with the pressed button.
      // `dragend` is not reliable, because it does not fire if the dragged element was removed.
      const end = ({ buttons }: PointerEvent) => {
        if (buttons) return
        window.removeEventListener('pointermove', end)
        setOwn(false)
      }
      window.addEventListener('pointermove', end)
    }
    window.addEventListener('dragstart', begin, true)
    return () => window.removeEventListener('dragstart', begin, true)
  }, [])
  return isOwn
}
