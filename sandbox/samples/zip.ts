// ZIP archives for office files, and PNG pictures.
import { crc32, deflateSync } from 'node:zlib'

const numbers = (...pairs: [value: number, bytes: 2 | 4][]) => {
  const buffer = Buffer.alloc(pairs.reduce((sum, [, bytes]) => sum + bytes, 0))
  let at = 0
  for (const [value, bytes] of pairs) at = buffer.writeUIntLE(value, at, bytes)
  return buffer
}

/** Creates an uncompressed archive of text files. */
export function zip(files: Record<string, string>): Buffer {
  const entries = Object.entries(files).map(([name, text]) => {
    const [path, data] = [Buffer.from(name), Buffer.from(text)]
    const about = numbers(
      [20, 2],
      [0x800, 2],
      [0, 4],
      [0x5a21, 2],
      [crc32(data), 4],
      [data.length, 4],
      [data.length, 4],
    )
    return { path, data, about: Buffer.concat([about, numbers([path.length, 2], [0, 2])]) }
  })
  let at = 0
  const locals: Buffer[] = []
  const directory = entries.map(({ path, data, about }) => {
    const local = Buffer.concat([numbers([0x04034b50, 4]), about, path, data])
    const entry = Buffer.concat([
      numbers([0x02014b50, 4], [20, 2]),
      about,
      numbers([0, 2], [0, 2], [0, 2], [0, 4], [at, 4]),
      path,
    ])
    locals.push(local)
    at += local.length
    return entry
  })
  const size = directory.reduce((sum, entry) => sum + entry.length, 0)
  const end = numbers([0x06054b50, 4], [0, 4], [entries.length, 2], [entries.length, 2], [size, 4], [at, 4], [0, 2])
  return Buffer.concat([...locals, ...directory, end])
}

/** Creates a picture from the colour of each pixel. */
export function png(width: number, height: number, colourAt: (x: number, y: number) => [number, number, number]) {
  const pixels = Buffer.alloc(height * (width * 3 + 1))
  let at = 0
  for (let y = 0; y < height; y++) {
    at = pixels.writeUInt8(0, at)
    for (let x = 0; x < width; x++) for (const part of colourAt(x, y)) at = pixels.writeUInt8(part, at)
  }
  const chunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type), data])
    const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)]
    length.writeUInt32BE(data.length)
    sum.writeUInt32BE(crc32(body))
    return Buffer.concat([length, body, sum])
  }
  const head = Buffer.alloc(13)
  head.writeUInt32BE(width, 0)
  head.writeUInt32BE(height, 4)
  head.set([8, 2], 8)
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', head),
    chunk('IDAT', deflateSync(pixels)),
    chunk('IEND', Buffer.alloc(0)),
  ])
}
