// Creates small PDF files: a letter with a table, or a drawing, with any number of pages.

/** The standard fonts contain Western European characters. These have other codes than in Unicode. */
const signs: Record<string, string> = {
  '€': '\x80',
  '–': '\x96',
  '„': '\x84',
  '“': '\x93',
  '’': '\x92',
  '…': '\x85',
  ı: 'i',
}
const bytesOf = (text: string) =>
  Buffer.from(
    text.replace(/[^\0-\xff]/g, (sign) => signs[sign] ?? sign.normalize('NFD')[0]!),
    'latin1',
  )
const escaped = (text: string) => text.replace(/[\\()]/g, '\\$&')

export const write = (x: number, y: number, size: number, text: string, font = 1) =>
  `BT /F${font} ${size} Tf ${x} ${y} Td (${escaped(text)}) Tj ET`

const parts =
  'Förderband, Antriebstrommel, Umlenkrolle, Steuerung, Lichtschranke, Not-Halt-Taster, Schaltschrank, Gurt'.split(', ')

function letter(title: string, lines: string[], page: number, pages: number) {
  const rows = lines.map((line, index) => write(60, 640 - index * 18, 10.5, line))
  const list = parts.map((part, index) => {
    const y = 400 - index * 22
    const amount = ((index + 3) * (page + 1) * 37.5).toFixed(2).replace('.', ',')
    const remark = /preis/i.test(title) ? `${amount} €` : 'geprüft'
    return `0.85 G 60 ${y - 7} m 535 ${y - 7} l S ${write(64, y, 10, `${page * 8 + index + 1}`)} ${write(100, y, 10, part)} ${write(470, y, 10, remark)}`
  })
  return [
    `0.16 0.36 0.52 rg 0 800 595 42 re f 1 g ${write(60, 815, 14, 'Musterwerk GmbH', 2)} 0 g`,
    ...(title.match(/.{1,48}(\s|$)|.{48}/g) ?? []).map((line, index) =>
      write(60, 710 - index * 22, 18, line.trim(), 2),
    ),
    ...rows,
    ...(isList(title) ? list : []),
    write(60, 40, 9, `Seite ${page + 1} von ${pages}`),
  ]
}

function drawing(title: string, page: number, pages: number) {
  const bolts = Array.from({ length: 6 }, (_, index) => {
    const x = 150 + index * 60
    return `${x} 430 18 18 re S ${x + 9} 418 m ${x + 9} 460 l S`
  })
  return [
    '1.5 w 40 40 515 762 re S 0.6 w 340 40 215 90 re S 340 85 m 555 85 l S',
    `1.2 w 110 380 375 160 re S 110 470 m 485 470 l S 0.5 w [8 3 1 3] 0 d 90 460 m 505 460 l S [] 0 d ${bolts.join(' ')}`,
    '0.4 w 110 340 m 485 340 l S 110 330 m 110 375 l S 485 330 m 485 375 l S',
    write(280, 346, 10, `${2400 + page * 200} mm`),
    write(350, 105, 12, title, 2),
    write(350, 62, 9, `Musterwerk GmbH · Blatt ${page + 1} von ${pages} · 1:20`),
  ]
}

const isList = (title: string) => /liste|protokoll|datenblatt|handbuch/i.test(title)

/** Creates a PDF. Only drawings and lists can have several pages. */
export function pdf(title: string, lines: string[], wanted = 1): Buffer {
  const isDrawing = /zeichnung|plan\b/i.test(title)
  const pages = isDrawing || isList(title) ? wanted : 1
  return pdfOf(
    Array.from({ length: pages }, (_, page) =>
      isDrawing ? drawing(title, page, pages) : letter(title, lines, page, pages),
    ),
  )
}

/** Creates a PDF from the drawing commands of each page. */
export function pdfOf(drawn: string[][]): Buffer {
  const pages = drawn.length
  const contents = drawn.map((page) => bytesOf(page.join('\n')))
  const font = (name: string) => `<< /Type /Font /Subtype /Type1 /BaseFont /${name} /Encoding /WinAnsiEncoding >>`
  // 1: catalogue, 2: list of pages, 3 and 4: fonts, then each page followed by its content.
  const objects: (string | Buffer)[] = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${pages} /Kids [${contents.map((_, index) => `${5 + index * 2} 0 R`).join(' ')}] >>`,
    font('Helvetica'),
    font('Helvetica-Bold'),
    ...contents.flatMap((content, index) => [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents ${6 + index * 2} 0 R /Resources << /Font << /F1 3 0 R /F2 4 0 R >> >> >>`,
      Buffer.concat([bytesOf(`<< /Length ${content.length} >>\nstream\n`), content, bytesOf('\nendstream')]),
    ]),
  ]
  const parts = [bytesOf('%PDF-1.4\n')]
  let length = parts[0]!.length
  const places = objects.map((object, index) => {
    const place = length
    const part = Buffer.concat([
      bytesOf(`${index + 1} 0 obj\n`),
      typeof object === 'string' ? bytesOf(object) : object,
      bytesOf('\nendobj\n'),
    ])
    parts.push(part)
    length += part.length
    return `${String(place).padStart(10, '0')} 00000 n \n`
  })
  parts.push(
    bytesOf(
      `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${length}\n%%EOF\n`,
    ),
  )
  return Buffer.concat(parts)
}
