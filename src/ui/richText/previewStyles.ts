import type { PageTheme } from '../look/theme.tsx'
import { MAIL_FONT } from './emailHtml.ts'

interface Options {
  /** A fragment or a whole document. */
  value: string
  /** Highlights text marks. */
  textmarkStyles?: boolean
  /** In percent. */
  zoom?: number
  theme: PageTheme
}

/** Builds the source of a frame that shows a stored text in the colours of a theme. */
export function addPreviewStyles({ value, textmarkStyles, zoom = 100, theme }: Options) {
  const { fontSize, fontFamily } = MAIL_FONT
  const ink = theme === 'dark' ? 'white' : 'black'
  const marks =
    '.textmarke { padding: 0 .5em; border-radius: 1em; background: #d2d2d2; color: #464646; font-family: monospace }'
  const styles = `<!--default styles for tarnwell web preview--><style type="text/css">
body { font-family: ${fontFamily}; font-size: ${fontSize}; zoom: ${zoom / 100} }
.textmarke { display: inline-block }
@media (hover: hover) { .textmarke:hover { opacity: .8 } }
body, .fr-view { color: ${ink}; padding: 1rem 0 }
a { color: #499ce0 }
${textmarkStyles ? marks : ''}
</style>`
  const text = withFallbackFont(value)
  return text.includes('<head>') ? text.replace('<head>', () => `<head>${styles}`) : styles + text
}

/** Phones do not have Calibri. */
const withFallbackFont = (html: string) =>
  html
    .replace(/font-family: (["']?)Calibri\1(?!\s*[\w,-])/g, `font-family: ${MAIL_FONT.fontFamily}`)
    .replaceAll('face="Calibri"', `face="${MAIL_FONT.fontFamily}"`)
