import { Upload } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import css from './DropZone.module.css'
import { claimFiles } from './drops.ts'

interface Props {
  onFiles: (files: File[]) => void
  /** Ignores dropped files. */
  disabled?: boolean
  /** Called for clicks on the free area, but not on the content. */
  onClick?: () => void
  className?: string
  children: ReactNode
}

/** An area that accepts dropped files. */
export function DropZone({ onFiles, disabled, onClick, className = '', children }: Props) {
  const [isOver, setOver] = useState(false)
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keyboard users have a button for it
    <div
      className={`${css.zone} ${className}`}
      onClick={({ target, currentTarget }) => target === currentTarget && onClick?.()}
      onDragOver={(event) => {
        const isMine = claimFiles(event)
        if (isMine) {
          // Without this the browser would open the file, possibly instead of the page.
          event.preventDefault()
          if (disabled) event.dataTransfer.dropEffect = 'none'
        }
        setOver(isMine && !disabled)
      }}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget as Node | null)) setOver(false)
      }}
      onDrop={(event) => {
        setOver(false)
        if (!claimFiles(event)) return
        event.preventDefault()
        if (!disabled) onFiles([...event.dataTransfer.files])
      }}
    >
      {children}
      {isOver && (
        <div className={css.over}>
          <Upload size={40} strokeWidth={1.25} aria-hidden />
        </div>
      )}
    </div>
  )
}
