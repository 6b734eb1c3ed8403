import { useMemo, useState } from 'react'
import { isOwnServer } from '../../core/http.ts'
import { usePageZoom } from '../../core/pageZoom.tsx'
import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { asMarkup } from '../../lib/text.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { useThemeMode } from '../look/theme.tsx'
import { addPreviewStyles } from '../richText/previewStyles.ts'
import { safePage } from '../richText/safeHtml.ts'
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
  const t = useT()
  const { zoomLevel: zoom } = usePageZoom()
  const { theme } = useThemeMode()
  const { baseUrl = '' } = useUser() ?? {}
  const [showsPictures, showPictures] = useState(false)
  const { value, hidden } = useMemo(
    () => readMail(asMarkup(html), baseUrl, showsPictures),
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
      {hidden > 0 && !isAhead && (
        <p className={css.pictures}>
          {t('EMAIL.PICTURES_HIDDEN')}
          <BaseActionButton title={t('EMAIL.SHOW_PICTURES')} onClick={() => showPictures(true)} />
        </p>
      )}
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

/** Returns the mail without dangerous content, and the number of removed pictures. */
function readMail(html: string, baseUrl: string, withPictures: boolean) {
  const page = safePage(html)
  let hidden = 0
  for (const element of page.querySelectorAll('[src], [srcset], [background]'))
    for (const name of ['src', 'srcset', 'background']) {
      const address = element.getAttribute(name)
      if (!address || address.startsWith('data:')) continue
      const isFromWeb = /^(https?:)?\/\//i.test(address)
      if (isFromWeb && (withPictures || isOwnServer(address, baseUrl))) continue
      // Embedded pictures ("cid:") cannot be loaded here, unless the server has put them into the text.
      element.removeAttribute(name)
      if (isFromWeb) hidden++
    }
  if (!withPictures) {
    const withoutAddresses = (styles: string) =>
      styles.replace(WEB_ADDRESS, () => {
        hidden++
        return 'none'
      })
    for (const element of page.querySelectorAll('[style*="url("]'))
      element.setAttribute('style', withoutAddresses(element.getAttribute('style')!))
    for (const element of page.querySelectorAll('style')) element.textContent = withoutAddresses(element.textContent)
  }
  return { value: page.outerHTML, hidden }
}
