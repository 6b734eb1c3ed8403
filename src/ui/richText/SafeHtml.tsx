import type { MouseEvent } from 'react'
import css from './content.module.css'
import { safeHtml } from './safeHtml.ts'

interface Props {
  html: string | null | undefined
  className?: string
}

/** A stored text with its formats, to read. Links open beside the application. */
export function SafeHtml({ html, className = '' }: Props) {
  return (
    <div
      className={`${css.content} ${className}`}
      onClick={openLink}
      dangerouslySetInnerHTML={{ __html: safeHtml(html ?? '') }}
    />
  )
}

function openLink(event: MouseEvent) {
  const link = (event.target as Element).closest('a')
  if (!link?.href) return
  event.preventDefault()
  window.open(link.href, '_blank', 'noopener')
}
