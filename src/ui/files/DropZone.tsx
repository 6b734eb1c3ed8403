import { Upload } from 'lucide-react'
import { type DragEvent, type ReactNode, useState } from 'react'
import css from './DropZone.module.css'
import { claimFiles } from './drops.ts'

interface Props {
  onFiles: (files: File[]) => void
  /** Files that are dropped on it come to nothing. */
  disabled?: boolean
  className?: string
  children: ReactNode
}

/** Takes the files that are dropped anywhere on it. */
export function DropZone({ onFiles, disabled, className = '', children }: Props) {
  const [isOver, setOver] = useState(false)
  const takes = (event: DragEvent) => claimFiles(event) && !disabled
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: whoever has no mouse uses the button
    <div
      className={`${css.zone} ${className}`}
      onDragOver={(event) => {
        const isTaken = takes(event)
        if (isTaken) event.preventDefault()
        setOver(isTaken)
      }}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget as Node | null)) setOver(false)
      }}
      onDrop={(event) => {
        setOver(false)
        if (!takes(event)) return
        event.preventDefault()
        onFiles([...event.dataTransfer.files])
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
