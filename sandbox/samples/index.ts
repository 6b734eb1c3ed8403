// The files of the seed data: small but real files that are only created when they are opened.
import { readFileSync } from 'node:fs'
import { extname, join } from 'node:path'
import { pdf } from './pdf.ts'
import { png, zip } from './zip.ts'

type FileContent = { type: string; bytes: Buffer }

const lines = [
  'Sehr geehrte Damen und Herren,',
  'vielen Dank für das gute Gespräch. Wie vereinbart erhalten Sie die Unterlagen zur Prüfung.',
  'Bitte achten Sie auf die Maße der Anschlussteile und auf die Frist für die Freigabe.',
  'Bei Fragen erreichen Sie uns werktags von 7:30 bis 16:30 Uhr.',
  'Mit freundlichen Grüßen – Ihre Musterwerk GmbH',
]

const word = (title: string) => {
  const paragraph = (text: string) =>
    `<w:p><w:r><w:t xml:space="preserve">${text.replace(/[<&]/g, ' ')}</w:t></w:r></w:p>`
  const type = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml'
  const relation = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships/officeDocument'
  return zip({
    '[Content_Types].xml': `<?xml version="1.0" encoding="UTF-8"?><Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/word/document.xml" ContentType="${type}"/></Types>`,
    '_rels/.rels': `<?xml version="1.0" encoding="UTF-8"?><Relationships xmlns="http://schemas.openxmlformats.org/package/2006/relationships"><Relationship Id="r1" Type="${relation}" Target="word/document.xml"/></Relationships>`,
    'word/document.xml': `<?xml version="1.0" encoding="UTF-8"?><w:document xmlns:w="http://schemas.openxmlformats.org/wordprocessingml/2006/main"><w:body>${[title, ...lines].map(paragraph).join('')}</w:body></w:document>`,
  })
}

const mail = (title: string) => `From: Einkauf <einkauf@kunde.example>
To: demo@musterwerk.example
Subject: =?utf-8?B?${Buffer.from(title).toString('base64')}?=
MIME-Version: 1.0
Content-Type: text/html; charset=utf-8
Content-Transfer-Encoding: 8bit

<p>${lines.join('</p><p>')}</p>
`

const plan = (number: number) =>
  png(480, 320, (x, y) => {
    if (x % 40 === 0 || y % 40 === 0) return [205, 214, 222]
    const room = (Math.floor(x / 120) + Math.floor(y / 107) * 4 + number) % 5
    const isWall = x % 120 < 5 || y % 107 < 5
    return isWall
      ? [52, 73, 94]
      : ((
          [
            [232, 240, 246],
            [214, 234, 223],
            [250, 236, 214],
            [240, 226, 235],
            [225, 229, 245],
          ] as const
        )[room]!.slice() as [number, number, number])
  })

const makers: Record<string, [type: string, make: (title: string, number: number) => Buffer]> = {
  pdf: ['application/pdf', (title, number) => pdf(title, lines, /handbuch/i.test(title) ? 200 : 1 + (number % 4))],
  png: ['image/png', (_, number) => plan(number)],
  jpg: ['image/jpeg', () => readFileSync(join(import.meta.dirname, 'photo.jpg'))],
  docx: ['application/vnd.openxmlformats-officedocument.wordprocessingml.document', word],
  eml: ['message/rfc822', (title) => Buffer.from(mail(title))],
  txt: ['text/plain', (title) => Buffer.from([title, '', ...lines].join('\r\n'))],
  csv: ['text/csv', () => Buffer.from('Nummer;Bezeichnung;Menge\r\n1001;Förderband;4\r\n1002;Steuerung;1\r\n')],
}
const nothing = ['application/octet-stream', () => Buffer.alloc(0)] as const

const makerOf = (name: string) => makers[extname(name).slice(1).toLowerCase()] ?? nothing
export const typeOf = (name: string) => makerOf(name)[0]

/**
 * Returns the same file for the same name and number. For tests, the content of some files does not match their name.
 */
export function sample(name: string, number: number): FileContent {
  const [type, make] = makerOf(name)
  const title = name.slice(0, -extname(name).length)
  if (/\bleer\b/i.test(title)) return { type, bytes: Buffer.alloc(0) }
  if (/\bkein PDF\b/i.test(title)) return { type, bytes: plan(number) }
  return { type, bytes: make(title, number) }
}

/** The preview of a file: the file itself, a PDF, or the content of a mail. */
export function preview(name: string, number: number): FileContent & { type: string } {
  const kind = extname(name).toLowerCase()
  const title = name.slice(0, -kind.length)
  if (kind === '.docx') return { type: 'application/pdf', bytes: pdf(title, lines) }
  if (kind !== '.eml') return sample(name, number)
  const body = {
    Body: `<p>${lines.join('</p><p>')}</p>`,
    To: ['demo@musterwerk.example'],
    CC: [],
    BCC: [],
    Sender: 'einkauf@kunde.example',
    Subject: title,
    Attachements: [
      {
        FileEntityFilename: 'Angebot.pdf',
        PreviewMimeType: 'application/pdf',
        DownloadUrl: '/file/download?id=sample-1-Angebot.pdf',
        DownloadUrlForPreview: 'file/preview?id=sample-1-Angebot.pdf',
        FileSize: sample('Angebot.pdf', 1).bytes.length,
      },
    ],
  }
  return { type: 'application/json; type=EmailPreview', bytes: Buffer.from(JSON.stringify(body)) }
}
