import { useEffect, useState } from 'react'
import { useDragLayer } from 'react-dnd'
import { NativeTypes } from 'react-dnd-html5-backend'
import { useActivePathname } from '../../core/tenant.tsx'
import { Loadable, lazyImport } from '../../ui/lazy.tsx'
import { everything } from '../favorites/dragging.ts'
import css from './DragLayer.module.css'

const HtmlDropZones = Loadable(lazyImport(() => import('./HtmlDropZones.tsx'), 'HtmlDropZones'))

/** Whoever drags a text here may want to make a company of it. */
export const isHtmlDropPage = (path: string) => /^\/(suppliers|customers|projects|home|more)\/?$/.test(path)

/** What one sees under the pointer while something is dragged for which the browser has no picture. */
export function DragLayer() {
  const { activePathname } = useActivePathname()
  const isOwn = useIsOwnDrag()
  const { type, item, pointer } = useDragLayer((monitor) => ({
    type: monitor.getItemType(),
    item: monitor.getItem(),
    pointer: monitor.isDragging() ? monitor.getClientOffset() : null,
  }))
  if (type === NativeTypes.HTML && !isOwn && isHtmlDropPage(activePathname)) return <HtmlDropZones />
  if (!pointer || !everything.some((favorable) => favorable === type)) return null
  return (
    <div className={css.layer}>
      <span className={css.preview} style={{ translate: `${pointer.x}px ${pointer.y}px` }}>
        {item.name}
      </span>
    </div>
  )
}

/** A link or a text of this very page is no news. */
function useIsOwnDrag() {
  const [isOwn, setOwn] = useState(false)
  useEffect(() => {
    const begin = () => setOwn(true)
    const end = () => setOwn(false)
    window.addEventListener('dragstart', begin, true)
    window.addEventListener('dragend', end, true)
    return () => {
      window.removeEventListener('dragstart', begin, true)
      window.removeEventListener('dragend', end, true)
    }
  }, [])
  return isOwn
}
