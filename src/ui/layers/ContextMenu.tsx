import { type MouseEvent, type ReactNode, useState } from 'react'
import { Menu } from './Menu.tsx'

/** A click on an element with this class closes the menu. */
export const ContextMenuDismissTrigger = 'ContextMenuDismissTrigger'

interface Props {
  content: ReactNode
  /** An element, or a function that attaches the event handler itself. */
  children: ReactNode | ((handlers: { onContextMenu: (event: MouseEvent) => void }) => ReactNode)
  className?: string
}

/** A menu that opens on a right click. */
export function ContextMenu({ content, children, className }: Props) {
  const [position, setPosition] = useState<{ left: number; top: number }>()
  const onContextMenu = (event: MouseEvent) => {
    // An inner menu has already opened.
    if (event.defaultPrevented) return
    event.preventDefault()
    setPosition({ left: event.clientX, top: event.clientY })
  }
  const close = () => setPosition(undefined)
  return (
    <>
      {typeof children === 'function' ? (
        children({ onContextMenu })
      ) : (
        <div className={className} onContextMenu={onContextMenu}>
          {children}
        </div>
      )}
      <Menu
        open={!!position}
        onClose={close}
        anchorReference="anchorPosition"
        anchorPosition={position}
        onContextMenu={(event) => {
          event.preventDefault()
          event.stopPropagation()
          close()
        }}
        onClick={(event) => {
          if ((event.target as Element).closest(`.${ContextMenuDismissTrigger}`)) close()
        }}
      >
        {content}
      </Menu>
    </>
  )
}
