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
  /** Makes the places visible that the server fills in. */
  showsTextmarks?: boolean
  /** Loads unseen, so that it is there when somebody wants to read it. */
  isAhead?: boolean
}

/**
 * What somebody has written, as he made it look. The frame runs nothing, sends nothing and belongs to no page. Pictures
 * from the web would tell their owner who has opened the mail and when, so they are loaded only when they are wanted.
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
    // Who has chosen colours for his text has chosen them for white paper.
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

/** The mail without what could do harm, and how many pictures were taken out of it. */
function readMail(html: string, baseUrl: string, withPictures: boolean) {
  const page = safePage(html)
  let hidden = 0
  for (const element of page.querySelectorAll('[src], [srcset], [background]'))
    for (const name of ['src', 'srcset', 'background']) {
      const address = element.getAttribute(name)
      if (!address || address.startsWith('data:')) continue
      const isFromWeb = /^(https?:)?\/\//i.test(address)
      if (isFromWeb && (withPictures || isOwnServer(address, baseUrl))) continue
      // What lies in the mail itself ("cid:") can only be shown where the server has put it into the text.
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
