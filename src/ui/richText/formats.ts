import type { Editor } from './kit.ts'

/** The formats at the caret and the state of undo and redo, for the toolbar. */
export interface Formats {
  canUndo: boolean
  canRedo: boolean
  bold: boolean
  italic: boolean
  underline: boolean
  strikeThrough: boolean
  bullets: boolean
  numbers: boolean
  align: string
  fontFamily: string
  /** In points. */
  fontSize: number
}

export function formatsAt({ text, canUndo, canRedo }: Editor): Formats {
  const node = getSelection()?.focusNode
  const element = node instanceof Element ? node : node?.parentElement
  const place = element && text.contains(element) ? element : text
  const style = getComputedStyle(place)
  const lines = new Set<string>()
  for (let around: Element | null = place; around && around !== text; around = around.parentElement)
    for (const line of getComputedStyle(around).textDecorationLine.split(' ')) lines.add(line)
  const list = place.closest('ul, ol')?.tagName
  return {
    canUndo: canUndo(),
    canRedo: canRedo(),
    bold: Number(style.fontWeight) >= 600,
    italic: style.fontStyle === 'italic',
    underline: lines.has('underline'),
    strikeThrough: lines.has('line-through'),
    bullets: list === 'UL',
    numbers: list === 'OL',
    align: style.textAlign,
    fontFamily: style.fontFamily.split(',')[0]!.replaceAll('"', ''),
    fontSize: Math.round(Number.parseFloat(style.fontSize) * 0.75 * 10) / 10,
  }
}
