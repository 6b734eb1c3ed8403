import type { MouseEvent } from 'react'
import css from './content.module.css'
import { safeHtml } from './safeHtml.ts'

interface Props {
  html: string | null | undefined
  className?: string
}

/** Shows a stored HTML text. Links open in a new tab. */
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
