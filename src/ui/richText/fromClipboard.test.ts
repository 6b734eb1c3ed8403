// @vitest-environment node
import { expect, test } from 'vitest'
import { fromClipboard, takePictures } from './fromClipboard.ts'

test('text that was copied in the dark theme is not white when it is pasted', () => {
  const copied =
    '<b style="color: rgb(242, 242, 242); background-color: rgb(242, 242, 242); font-size: medium;">a</b><i style="font-size: medium; color: rgb(1, 2, 3);">b</i>'
  expect(fromClipboard(copied, 'rgb(242, 242, 242)')).toBe(
    '<b style=" background-color: rgb(242, 242, 242); ">a</b><i style="font-size: medium; color: rgb(1, 2, 3);">b</i>',
  )
})

test('text that was copied in Safari gets the font and the colour of the text around it', () => {
  const copied =
    '<span style="caret-color: rgb(0, 0, 0); color: rgb(0, 0, 0); font-family: -webkit-standard; font-size: medium; font-weight: 400;">a</span>'
  expect(fromClipboard(copied, 'rgb(242, 242, 242)')).toMatch(/^<span style=" *font-weight: 400;">a<\/span>$/)
})

test('a picture that was copied in Safari becomes a file', async () => {
  const address = URL.createObjectURL(new Blob(['red'], { type: 'image/png' }))
  const { rest, pictures } = takePictures(`<p>a</p><img alt="" src="${address}"><img src="https://example.org/b.png">`)
  expect(rest).toBe('<p>a</p><img src="https://example.org/b.png">')
  const [picture] = (await Promise.all(pictures)).flat()
  expect([picture!.name, picture!.type, await picture!.text()]).toEqual(['image.png', 'image/png', 'red'])
})
