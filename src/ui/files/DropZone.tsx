import { type DragEvent, type ReactNode, useState } from 'react'
import css from './DropZone.module.css'

interface Props {
  onFiles: (files: File[]) => void
  disabled?: boolean
  children: ReactNode
}

/** Takes the files that are dropped anywhere on it. */
export function DropZone({ onFiles, disabled, children }: Props) {
  const [isOver, setOver] = useState(false)
  const bringsFiles = ({ dataTransfer }: DragEvent) => !disabled && dataTransfer.types.includes('Files')
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: whoever has no mouse uses the button
    <div
      className={css.zone}
      data-over={isOver ? '' : undefined}
      onDragOver={(event) => {
        if (!bringsFiles(event)) return
        event.preventDefault()
        setOver(true)
      }}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget as Node | null)) setOver(false)
      }}
      onDrop={(event) => {
        if (!bringsFiles(event)) return
        event.preventDefault()
        setOver(false)
        onFiles([...event.dataTransfer.files])
      }}
    >
      {children}
    </div>
  )
}
