// Draws a business document with sender, recipient, rows and sums.
import { pdfOf, write } from './pdf.ts'

export type PaperRow = {
  number?: unknown
  text: string
  count?: string
  price?: string
  total?: string
  isTitle?: boolean
}
type Paper = {
  sender: string
  /** Documents of the own company use its colour. */
  isOwn: boolean
  address: string[]
  title: string
  /** The word before the number of a page. */
  page: string
  facts: [name: string, value: unknown][]
  /** Texts above and below the table. */
  before: string[]
  after: string[]
  rows: PaperRow[]
  sums: [name: string, value: string][]
}

const [LEFT, TEXT, COUNT, PRICE, RIGHT, LOWEST] = [60, 95, 385, 460, 535, 90] as const
/** The number of letters that fit into a line. */
const IN_TABLE = 50
const ON_PAGE = 90

/** Writes a right-aligned text. Its width is exact for digits and close for words such as "inklusive". */
const ending = (x: number, y: number, size: number, text: string, font = 1) => {
  const signs = text.replace(/[^\s.,ijl]/g, '').length
  return write(x - (text.length - signs / 2) * 0.556 * size, y, size, text, font)
}
const rule = (y: number) => `0.85 G ${LEFT} ${y} m ${RIGHT} ${y} l S`

const wrapped = (text: string, letters: number) =>
  text.split('\n').flatMap((line) => line.match(new RegExp(`.{1,${letters}}(?=\\s|$)|\\S{${letters}}`, 'g')) ?? [])

export function paperPdf({
  sender,
  isOwn,
  address,
  title,
  page: word,
  facts,
  before,
  after,
  rows,
  sums,
}: Paper): Buffer {
  const pages: string[][] = []
  let y = 0
  const turn = () => {
    const head = write(LEFT, 815, 14, sender, 2)
    pages.push([isOwn ? `0.16 0.36 0.52 rg 0 800 595 42 re f 1 g ${head} 0 g` : `${head} ${rule(800)}`])
    y = 765
  }
  /** Draws a block that must not be split between pages. */
  const draw = (height: number, make: (y: number) => string[]) => {
    if (y - height < LOWEST) turn()
    pages.at(-1)!.push(...make(y))
    y -= height
  }
  const paragraph = (lines: string[]) => {
    for (const line of lines.flatMap((line) => (line ? wrapped(line, ON_PAGE) : '')))
      draw(14, (at) => [write(LEFT, at, 10, line.trim())])
  }
  const row = ({ number = '', text, count = '', price = '', total = '', isTitle }: PaperRow) => {
    const lines = wrapped(text, IN_TABLE)
    const font = isTitle ? 2 : 1
    draw(Math.max(1, lines.length) * 12 + 8, (at) => [
      write(LEFT, at, 9, String(number), font),
      ...lines.map((line, index) => write(TEXT, at - index * 12, 9, line.trim(), font)),
      ending(COUNT, at, 9, count),
      ending(PRICE, at, 9, price),
      ending(RIGHT, at, 9, total, font),
      rule(at - Math.max(1, lines.length) * 12 + 6),
    ])
  }

  turn()
  address.forEach((line, index) => pages[0]!.push(write(LEFT, 745 - index * 14, 10.5, line)))
  facts.forEach(([name, value], index) =>
    pages[0]!.push(write(350, 745 - index * 14, 9, name), write(430, 745 - index * 14, 9, String(value))),
  )
  y = 640
  draw(30, (at) => [write(LEFT, at, 16, title, 2)])
  paragraph(before)
  y -= 14
  for (const one of rows) row(one)
  y -= 6
  for (const [name, value] of sums) draw(16, (at) => [write(290, at, 10, name, 2), ending(RIGHT, at, 10, value, 2)])
  y -= 14
  paragraph(after)
  return pdfOf(
    pages.map((page, index) => [...page, write(LEFT, 40, 9, `${title} · ${word} ${index + 1}/${pages.length}`)]),
  )
}
