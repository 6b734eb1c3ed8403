import { type MouseEvent, type ReactNode, useState } from 'react'
import { Menu } from './Menu.tsx'

/** Entries with this class close the menu when they are clicked. */
export const ContextMenuDismissTrigger = 'ContextMenuDismissTrigger'

interface Props {
  /** The menu's entries. */
  content: ReactNode
  /** An element, or a function that attaches the handler itself. */
  children: ReactNode | ((handlers: { onContextMenu: (event: MouseEvent) => void }) => ReactNode)
  className?: string
}

/** A menu where somebody right-clicks. */
export function ContextMenu({ content, children, className }: Props) {
  const [position, setPosition] = useState<{ left: number; top: number }>()
  const onContextMenu = (event: MouseEvent) => {
    // An inner menu has opened already.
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
