import type { ReactNode } from 'react'
import { fillPlaceholders, type TextKey, type TextOptions, unfilledText, useLanguage } from './texts.ts'

interface MarkedTextProps {
  text: TextKey
  values?: TextOptions
  /** Renders the tagged parts: `{ action: (part) => <button>{part}</button> }`. */
  tags?: Record<string, (part: string) => ReactNode>
}

/** Draws a text that contains tags: <strong> is bold, `tags` renders the others. Values are never parsed as markup. */
export function MarkedText({ text, values = {}, tags = {} }: MarkedTextProps) {
  useLanguage()
  const template = unfilledText(text, values) ?? text
  // `split` returns three parts in turn: plain text, the name of a tag, the content of the tag.
  const pieces = template.split(/<(\w+)>(.*?)<\/\1>/)
  return pieces.map((piece, index) => {
    const part = fillPlaceholders(piece, values)
    if (index % 3 === 0) return part
    if (index % 3 === 1) return null
    const tag = pieces[index - 1] ?? ''
    // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text never change their order
    return <span key={index}>{tag === 'strong' ? <strong>{part}</strong> : (tags[tag]?.(part) ?? part)}</span>
  })
}
