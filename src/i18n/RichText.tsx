import type { ReactNode } from 'react'
import { fillPlaceholders, type TextKey, type TextOptions, templateOf, useLanguage } from './texts.ts'

interface MarkedTextProps {
  text: TextKey
  values?: TextOptions
  /** What stands around a tagged part: `{ action: (part) => <button>{part}</button> }`. */
  tags?: Record<string, (part: string) => ReactNode>
}

/** A text with its own tags: <strong> is bold, the others are the caller's. The values are never markup. */
export function MarkedText({ text, values = {}, tags = {} }: MarkedTextProps) {
  useLanguage()
  const template = templateOf(text, values) ?? text
  // The odd pieces of the split are the tags' names, each followed by what it encloses.
  const pieces = template.split(/<(\w+)>(.*?)<\/\1>/)
  return pieces.map((piece, index) => {
    const part = fillPlaceholders(piece, values)
    if (index % 3 === 0) return part
    if (index % 3 === 1) return null
    const tag = pieces[index - 1] ?? ''
    // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text never change places
    return <span key={index}>{tag === 'strong' ? <strong>{part}</strong> : (tags[tag]?.(part) ?? part)}</span>
  })
}
