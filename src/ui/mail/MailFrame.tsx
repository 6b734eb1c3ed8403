import { useMemo, useState } from 'react'
import { usePageZoom } from '../../core/pageZoom.tsx'
import { useUser } from '../../core/user.tsx'
import { mailMarkup } from '../../lib/text.ts'
import { useThemeMode } from '../look/theme.tsx'
import { HiddenPictures } from '../richText/HiddenPictures.tsx'
import { addPreviewStyles } from '../richText/previewStyles.ts'
import { safePage } from '../richText/safeHtml.ts'
import { hasHiddenPictures, hideWebPictures, readSheet, showWebPictures } from '../richText/webPictures.ts'
import css from './mail.module.css'

interface Props {
  html: string | null | undefined
  /** Highlights the text marks that the server fills in. */
  showsTextmarks?: boolean
  /** Loads the mail while it is hidden, so that it appears immediately later. */
  isAhead?: boolean
  /** The addresses of pictures from the web that are shown without asking. */
  ownPictures?: ReadonlySet<string>
}

/**
 * Shows the HTML of a mail with its own styles. The frame runs no scripts, sends no forms and has no access to the
 * page. Pictures from the web load only on request: they would tell the sender who has opened the mail and when.
 */
export function MailFrame({ html, showsTextmarks, isAhead = false, ownPictures }: Props) {
  const { zoomLevel: zoom } = usePageZoom()
  const { theme } = useThemeMode()
  const { baseUrl = '' } = useUser() ?? {}
  const [showsPictures, showPictures] = useState(false)
  const { value, isHiding } = useMemo(
    () => readMail(mailMarkup(html), baseUrl, showsPictures, ownPictures),
    [html, baseUrl, showsPictures, ownPictures],
  )
  const page = useMemo(() => {
    // A mail with its own colours is designed for a white background.
    const scheme = /\b(bg)?color\b|\bbackground\b/i.test(value) ? 'light' : theme
    const own = [...(ownPictures ?? [])].map(asSource).join(' ')
    const pictures = showsPictures ? 'https: http:' : `${location.origin} ${baseUrl} ${own}`
    return [
      `<meta http-equiv="Content-Security-Policy" content="default-src 'none'; style-src 'unsafe-inline'; img-src data: ${pictures}">`,
      `<meta name="color-scheme" content="${scheme}"><base target="_blank"><style>html { padding: 0 6px } body > :first-child { margin-top: 0 } ${SCROLL_BARS}</style>`,
      addPreviewStyles({ value, zoom, theme: scheme, textmarkStyles: showsTextmarks }),
    ].join('')
  }, [value, baseUrl, showsPictures, ownPictures, showsTextmarks, theme, zoom])
  return (
    <>
      {isHiding && !isAhead && <HiddenPictures className={css.notice} onShow={() => showPictures(true)} />}
      <iframe
        // A new frame for each text: the browser's Back would only undo a change of the same frame.
        key={page}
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

/** Like those of the page, in a colour that suits light and dark mails. */
const SCROLL_BARS = '::-webkit-scrollbar { width: 8px; height: 8px } ::-webkit-scrollbar-thumb { background: #8885 }'

/** An address as a source of the content security policy, which has no query and separates its parts by `;` and `,`. */
const asSource = (address: string) => {
  if (!URL.canParse(address, location.href)) return ''
  const { protocol, origin, pathname } = new URL(address, location.href)
  return protocol.startsWith('http') ? origin + pathname.replace(/[;,]/g, encodeURIComponent) : ''
}

/** Returns the mail without dangerous content, and whether pictures are missing. */
function readMail(html: string, baseUrl: string, withPictures: boolean, own?: ReadonlySet<string>) {
  const page = safePage(html)
  if (withPictures) showWebPictures(page)
  else hideWebPictures(page, baseUrl, own)
  let isHiding = hasHiddenPictures(page)
  // Embedded pictures ("cid:") cannot be loaded here, unless the server has put them into the text.
  for (const element of page.querySelectorAll('[src], [srcset], [background]'))
    for (const name of ['src', 'srcset', 'background'])
      if (!/^\s*(data:|(https?:)?\/\/)/i.test(element.getAttribute(name) ?? '')) element.removeAttribute(name)
  for (const sheet of page.querySelectorAll('style')) {
    const { styles, hides } = readSheet(sheet.textContent, withPictures)
    sheet.textContent = styles
    isHiding ||= hides
  }
  // All links open in a new tab, except for those to a place in the mail.
  for (const link of page.querySelectorAll('a[href], area[href]')) {
    const address = link.getAttribute('href')!.trim()
    const isPlace = address.startsWith('#')
    if (isPlace) link.setAttribute('href', `about:srcdoc${address}`)
    link.setAttribute('target', isPlace ? '_self' : '_blank')
  }
  return { value: page.outerHTML, isHiding }
}
