import { type MouseEvent, useMemo, useState } from 'react'
import { useUser } from '../../core/user.tsx'
import css from './content.module.css'
import { HiddenPictures } from './HiddenPictures.tsx'
import { safeBody } from './safeHtml.ts'
import { hasHiddenPictures, hideWebPictures, showWebPictures } from './webPictures.ts'

interface Props {
  html: string | null | undefined
  className?: string
  /** The addresses of pictures from the web that are shown without asking. */
  ownPictures?: ReadonlySet<string>
}

/** Shows a stored HTML text. Links open in a new tab. Pictures from the web load only on request. */
export function SafeHtml({ html, className = '', ownPictures }: Props) {
  const { baseUrl = '' } = useUser() ?? {}
  /** The text whose pictures the user wants to see. */
  const [wanted, want] = useState<typeof html>()
  const isWanted = !!html && wanted === html
  const { shown, hidesPictures } = useMemo(() => {
    const body = safeBody(html ?? '')
    if (isWanted) showWebPictures(body)
    else hideWebPictures(body, baseUrl, ownPictures)
    return { shown: { __html: body.innerHTML }, hidesPictures: hasHiddenPictures(body) }
  }, [html, baseUrl, isWanted, ownPictures])
  return (
    <>
      {hidesPictures && <HiddenPictures onShow={() => want(html)} />}
      <div className={`${css.content} ${className}`} onClick={openLink} dangerouslySetInnerHTML={shown} />
    </>
  )
}

function openLink(event: MouseEvent) {
  const link = (event.target as Element).closest<HTMLAnchorElement | HTMLAreaElement>('a, area')
  if (!link?.href) return
  event.preventDefault()
  window.open(link.href, '_blank', 'noopener')
}
