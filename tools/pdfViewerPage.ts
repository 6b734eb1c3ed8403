import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin } from 'vite'

const library = join(import.meta.dirname, '..', 'node_modules', 'ng2-pdfjs-viewer', 'pdfjs')
const folder = 'assets/pdf-viewer/'
const languages = ['de', 'en-US']

/** Serves the viewer page of the PDF library, which is used to annotate PDFs. Our own files for it are in public/. */
export const pdfViewerPage: Plugin = {
  name: 'pdf-viewer-page',
  configureServer: ({ middlewares }) => {
    const files = new Map(filesOfPage())
    middlewares.use((request, response, next) => {
      const path = new URL(request.url ?? '/', 'http://x').pathname.slice(1)
      const file = files.get(path)
      if (!file) return next()
      response.setHeader('content-type', types[path.split('.').at(-1)!] ?? 'application/octet-stream')
      response.end(contentOf(file))
    })
  },
  generateBundle() {
    for (const [fileName, file] of filesOfPage()) this.emitFile({ type: 'asset', fileName, source: contentOf(file) })
  },
}

const types: Record<string, string> = {
  html: 'text/html',
  js: 'text/javascript',
  css: 'text/css',
  svg: 'image/svg+xml',
}

/** The files of the page by path. */
const filesOfPage = () => [
  [`${folder}LICENSE`, join(library, '..', 'LICENSE')] as const,
  ...readdirSync(library, { recursive: true, withFileTypes: true }).flatMap((entry) => {
    const file = join(entry.parentPath, entry.name)
    const name = file.slice(library.length + 1).replaceAll('\\', '/')
    const language = /locale\/(.+)\/viewer/.exec(name)?.[1]
    const isLeftOut = /ng2-customization|postmessage-wrapper/.test(name) || (language && !languages.includes(language))
    return entry.isFile() && !isLeftOut ? [[folder + asScript(name), file] as const] : []
  }),
]

/** Some web servers do not serve ".mjs" files as scripts. */
const asScript = (text: string) => text.replace(/\b(pdf|pdf\.worker|pdf\.sandbox|viewer)\.mjs\b/g, '$1.js')

function contentOf(file: string) {
  const bytes = readFileSync(file)
  if (!/\.(mjs|html)$/.test(file)) return bytes
  return asScript(bytes.toString())
    .replace('ng2-customization.css', 'own.css')
    .replace('<script src="postmessage-wrapper.js"></script>', '')
    .replace('<script src="viewer.js"', '<script src="own.js" type="module"></script>\n    $&')
}
