import { createContext, type PointerEvent, useRef, useState } from 'react'
import { findText, useT } from '../../i18n/texts.ts'
import { clamp } from '../../lib/numbers.ts'
import { CloseIcon } from '../look/icons.tsx'
import css from './PdfTextmarkLayer.module.css'

/** A position on a page where the server inserts a value of the record. */
export interface PdfTextmarkBox {
  id: string
  /** The text key of its label. */
  title: string
  /** The position of its corner, as a fraction of the page size. */
  left: number
  top: number
  /** Starts at 1. */
  pageNumber: number
  type: 'box'
  accessor?: string
}

interface PdfTextmarks {
  pdfTextMarkItems: readonly PdfTextmarkBox[]
  onItemsChange: (items: PdfTextmarkBox[]) => void
  disabled?: boolean
}

/** The text marks of the PDF below; undefined for most PDFs. */
export const PdfTextmarksContext = createContext<PdfTextmarks | undefined>(undefined)

/** The position of a page among all pages, in pixels. */
export interface PageFrame {
  left: number
  top: number
  width: number
  height: number
}

interface Props extends PdfTextmarks {
  pages: readonly PageFrame[]
}

/** Shows the text marks on the pages. The user can drag them. */
export function PdfTextmarkLayer({ pdfTextMarkItems: items, onItemsChange, disabled, pages }: Props) {
  return items.map((item, index) => {
    const page = pages[item.pageNumber - 1]
    return (
      page && (
        <DraggableTextmarkBox
          // The same mark can occur several times.
          key={`${item.id} ${index}`}
          title={item.title}
          {...toPagePixels(item, page)}
          disabled={disabled}
          onMove={(corner) => onItemsChange(items.with(index, { ...item, ...toPageFractions(corner, pages) }))}
          onDelete={() => onItemsChange(items.toSpliced(index, 1))}
        />
      )
    )
  })
}

interface Corner {
  left: number
  top: number
}

const toPagePixels = ({ left, top }: Corner, page: PageFrame): Corner => ({
  left: page.left + left * page.width,
  top: page.top + top * page.height,
})

/** Converts a position to the page below it. A mark outside all pages moves to the nearest one. */
function toPageFractions({ left, top }: Corner, pages: readonly PageFrame[]) {
  const index = Math.max(
    0,
    pages.findLastIndex((page) => page.top <= top),
  )
  const page = pages[index]!
  return {
    left: clamp((left - page.left) / page.width, 0, 1),
    top: clamp((top - page.top) / page.height, 0, 1),
    pageNumber: index + 1,
  }
}

interface BoxProps extends Corner {
  title: string
  disabled?: boolean
  onMove: (corner: Corner) => void
  onDelete: () => void
}

function DraggableTextmarkBox({ title, left, top, disabled, onMove, onDelete }: BoxProps) {
  const t = useT()
  const [moved, setMoved] = useState<Corner>()
  const grip = useRef<Corner>(undefined)
  const at = moved ?? { left, top }
  const follow = ({ clientX, clientY }: PointerEvent) => {
    if (grip.current) setMoved({ left: clientX - grip.current.left, top: clientY - grip.current.top })
  }
  return (
    <div
      className={css.box}
      style={at}
      data-disabled={disabled ? '' : undefined}
      onPointerDown={(event) => {
        event.stopPropagation()
        if (disabled || event.button !== 0) return
        event.currentTarget.setPointerCapture(event.pointerId)
        grip.current = { left: event.clientX - left, top: event.clientY - top }
      }}
      onPointerMove={follow}
      onLostPointerCapture={() => {
        grip.current = undefined
        setMoved(undefined)
        if (moved) onMove(moved)
      }}
    >
      {findText(title) ?? title}
      {!disabled && (
        <button
          type="button"
          aria-label={`${t('ATTACHMENTS.REMOVE')}: ${findText(title) ?? title}`}
          onPointerDown={(event) => event.stopPropagation()}
          onClick={onDelete}
        >
          <CloseIcon size={14} />
        </button>
      )}
    </div>
  )
}
