import { createServer } from 'node:http'
import { createRequire } from 'node:module'
import type { AddressInfo } from 'node:net'

/** A foreign server that notes each request. */
export async function startForeignServer() {
  const requests: string[] = []
  const server = createServer((request, response) => {
    requests.push(request.url!)
    response.writeHead(200, { 'content-type': 'image/gif', 'access-control-allow-origin': '*' })
    response.end(Buffer.from('R0lGODlhAQABAAAAACwAAAAAAQABAAA=', 'base64'))
  })
  await new Promise<void>((resolve) => server.listen(0, resolve))
  const { port } = server.address() as AddressInfo
  return {
    origin: `http://localhost:${port}`,
    requests,
    close: () => {
      server.closeAllConnections()
      server.close()
    },
  }
}

const inStyles = [
  ...['background', 'background-image', 'list-style-image', 'border-image', 'border-image-source', 'cursor', 'content'],
  ...[
    'mask',
    'mask-image',
    '-webkit-mask-image',
    'filter',
    'clip-path',
    'shape-outside',
    '-webkit-box-reflect: below 0',
  ],
]

/** Every way in which a text can load something, each with its own address. */
const beacons = (origin: string) =>
  [
    '<img src="URL">',
    '<img src=URL width=1 height=1 loading=eager>',
    '<img srcset="URL 1x, URL 2x">',
    '<img srcset="URL 100w" sizes="100px">',
    '<img lowsrc="URL" dynsrc="URL" longdesc="URL">',
    '<image src="URL">',
    '<picture><source srcset="URL"><img alt="x"></picture>',
    '<input type="image" src="URL">',
    '<video src="URL" autoplay></video>',
    '<video poster="URL" controls></video>',
    '<video autoplay><source src="URL"><track src="URL" default></video>',
    '<audio src="URL" autoplay></audio>',
    '<body background="URL">',
    ...['table', 'thead', 'tr', 'td', 'th'].map((tag) => `<table><${tag} background="URL"><td>x</table>`),
    ...inStyles.map((rule) => `<p style="${rule}${rule.includes(':') ? '' : ':'} url(URL)">x</p>`),
    '<p style="cursor: url(URL), auto">x</p>',
    '<p style="background:url(URL) var(--x,)">x</p>',
    '<p style="--x: url(URL); background: var(--x)">x</p>',
    '<p style="--x: url(URL)"><span style="background: var(--x)">x</span></p>',
    '<p style="background: var(--none, url(URL))">x</p>',
    '<p style="background: u\\72l(URL)">x</p>',
    '<p style="background: \\000075rl(\'URL\')">x</p>',
    '<p style="background: image-set(\'URL\' 1x)">x</p>',
    "<p style=\"background: image-set('data:,x' 9x, 'URL' 1x)\">x</p>",
    '<p style="background: -webkit-image-set(url(URL) 1x)">x</p>',
    '<p style="background: cross-fade(url(URL), url(URL), 50%)">x</p>',
    '<p style="background: red url(URL) !important">x</p>',
    '<ul style="list-style: url(URL)"><li>x</ul>',
    '<style>p { background: url(URL) }</style>',
    '<style>@import url(URL); @import "URL";</style>',
    '<style>@font-face { font-family: F; src: url(URL) } p { font-family: F }</style>',
    '<style>p::before { content: url(URL) } @media all { p { background: url(URL) } }</style>',
    ...['stylesheet', 'icon', 'prefetch', 'preload" as="image', 'preconnect', 'manifest', 'modulepreload'].map(
      (kind) => `<link rel="${kind}" href="URL">`,
    ),
    '<meta http-equiv="refresh" content="0; url=URL">',
    '<script src="URL"></script>',
    '<iframe src="URL"></iframe>',
    '<iframe srcdoc="<img src=URL>"></iframe>',
    '<object data="URL"></object>',
    '<embed src="URL">',
    '<svg><image href="URL" width="9" height="9"/></svg>',
    '<svg><image xlink:href="URL" width="9" height="9"/></svg>',
    '<svg><use href="URL#x"/></svg>',
    '<svg><filter id="f"><feImage href="URL"/></filter><rect width="9" height="9" filter="url(#f)"/></svg>',
    '<svg><style>rect { fill: url(URL#x) }</style><rect width="9" height="9"/></svg>',
    '<math><mglyph src="URL"></math>',
    '<div><template shadowrootmode="open"><img src="URL"></template></div>',
    '<noscript><img src="URL"></noscript>',
    '<bgsound src="URL">',
    '<img data-web-src="URL"><p data-web-style="background: url(URL)">x</p>',
  ].map((html, index) => html.replaceAll('URL', `${origin}/${index}`))

/** Ends whatever the previous example has left open. */
const END = ' --></style></script></textarea></title></xmp></noscript></select></svg></math></template></table>"\'>'

/** A text with all examples, and with those that an early version of the sanitizer's package contains. */
export function attackText(origin: string) {
  const known: { payload: string }[] = createRequire(import.meta.url)('sanitizer-attacks/test/fixtures/expect.js')
  const payloads = known.map(({ payload }) =>
    payload.replace(/(https?:)?\/\/(?!www\.w3\.org)[\w-]+(\.[\w-]+)+/g, `${origin}/known`),
  )
  return `<p>Angriff</p>${[...beacons(origin), ...payloads].join(END)}${END}<p>Ende des Angriffs</p>`
}
