import { createContext, type PointerEvent, useRef, useState } from 'react'
import { findText, useT } from '../../i18n/texts.ts'
import { clamp } from '../../lib/numbers.ts'
import { CloseIcon } from '../look/icons.tsx'
import css from './PdfTextmarkLayer.module.css'

/** A place on a page where the server writes a value of the record. */
export interface PdfTextmarkBox {
  id: string
  /** The key of its label. */
  title: string
  /** Where its corner lies, in parts of the page. */
  left: number
  top: number
  /** From 1. */
  pageNumber: number
  type: 'box'
  accessor?: string
}

interface PdfTextmarks {
  pdfTextMarkItems: readonly PdfTextmarkBox[]
  onItemsChange: (items: PdfTextmarkBox[]) => void
  disabled?: boolean
}

/** The text marks of the PDF that is shown below; most have none. */
export const PdfTextmarksContext = createContext<PdfTextmarks | undefined>(undefined)

/** Where a page lies in the stack of pages, in pixels. */
export interface PageFrame {
  left: number
  top: number
  width: number
  height: number
}

interface Props extends PdfTextmarks {
  pages: readonly PageFrame[]
}

/** The text marks on the pages, to drag about. */
export function PdfTextmarkLayer({ pdfTextMarkItems: items, onItemsChange, disabled, pages }: Props) {
  return items.map((item, index) => {
    const page = pages[item.pageNumber - 1]
    return (
      page && (
        <DraggableTextmarkBox
          // The same mark may stand in several places.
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

/** The place on the page that lies there; what was dragged beside all pages stays on the nearest. */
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
