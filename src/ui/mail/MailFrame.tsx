import { useMemo, useState } from 'react'
import { usePageZoom } from '../../core/pageZoom.tsx'
import { useUser } from '../../core/user.tsx'
import { mailMarkup } from '../../lib/text.ts'
import { useThemeMode } from '../look/theme.tsx'
import { HiddenPictures } from '../richText/HiddenPictures.tsx'
import { addPreviewStyles } from '../richText/previewStyles.ts'
import { safePage } from '../richText/safeHtml.ts'
import { hasHiddenPictures, hideWebPictures, showWebPictures } from '../richText/webPictures.ts'
import css from './mail.module.css'

interface Props {
  html: string | null | undefined
  /** Highlights the text marks that the server fills in. */
  showsTextmarks?: boolean
  /** Loads the mail while it is hidden, so that it appears immediately later. */
  isAhead?: boolean
}

/**
 * Shows the HTML of a mail with its own styles. The frame runs no scripts, sends no forms and has no access to the
 * page. Pictures from the web load only on request: they would tell the sender who has opened the mail and when.
 */
export function MailFrame({ html, showsTextmarks, isAhead = false }: Props) {
  const { zoomLevel: zoom } = usePageZoom()
  const { theme } = useThemeMode()
  const { baseUrl = '' } = useUser() ?? {}
  const [showsPictures, showPictures] = useState(false)
  const { value, isHiding } = useMemo(
    () => readMail(mailMarkup(html), baseUrl, showsPictures),
    [html, baseUrl, showsPictures],
  )
  const page = useMemo(() => {
    // A mail with its own colours is designed for a white background.
    const scheme = /\b(bg)?color\b|\bbackground\b/i.test(value) ? 'light' : theme
    const pictures = showsPictures ? 'https: http:' : `${location.origin} ${baseUrl}`
    return [
      `<meta http-equiv="Content-Security-Policy" content="default-src 'none'; style-src 'unsafe-inline'; img-src data: ${pictures}">`,
      `<meta name="color-scheme" content="${scheme}"><base target="_blank"><style>html { padding: 0 .5rem } body > :first-child { margin-top: 0 }</style>`,
      addPreviewStyles({ value, zoom, theme: scheme, textmarkStyles: showsTextmarks }),
    ].join('')
  }, [value, baseUrl, showsPictures, showsTextmarks, theme, zoom])
  return (
    <>
      {isHiding && !isAhead && <HiddenPictures onShow={() => showPictures(true)} />}
      <iframe
        className={css.mail}
        hidden={isAhead}
        title="E-Mail Preview"
        sandbox="allow-popups allow-popups-to-escape-sandbox"
        referrerPolicy="no-referrer"
        srcDoc={page}
      />
    </>
  )
}

const WEB_ADDRESS = /url\(\s*["']?https?:[^)]*\)/gi
/** Fonts from the web never load, and they are no pictures. */
const FONT = /@font-face\s*\{[^}]*\}/gi

/** Returns the mail without dangerous content, and whether pictures are missing. */
function readMail(html: string, baseUrl: string, withPictures: boolean) {
  const page = safePage(html)
  if (withPictures) showWebPictures(page)
  else hideWebPictures(page, baseUrl)
  let isHiding = hasHiddenPictures(page)
  // Embedded pictures ("cid:") cannot be loaded here, unless the server has put them into the text.
  for (const element of page.querySelectorAll('[src], [srcset], [background]'))
    for (const name of ['src', 'srcset', 'background'])
      if (!/^\s*(data:|(https?:)?\/\/)/i.test(element.getAttribute(name) ?? '')) element.removeAttribute(name)
  for (const sheet of page.querySelectorAll('style')) {
    const styles = sheet.textContent.replace(FONT, '')
    sheet.textContent = withPictures ? styles : styles.replace(WEB_ADDRESS, 'none')
    isHiding ||= !withPictures && sheet.textContent !== styles
  }
  return { value: page.outerHTML, isHiding }
}
