import { expect, test } from 'vitest'
import { captionOf, setCaption } from './captions.ts'

test.each([
  ['', 'inline-table'],
  ['float: right;', 'inline-table'],
  ['display: block; margin-left: auto; margin-right: auto;', 'table'],
])('a picture with the style "%s" keeps its position when a caption is added and removed', (style, display) => {
  const line = document.createElement('div')
  line.innerHTML = `Vor <a href="https://muster.example"><img src="x.png"></a>`
  const picture = line.querySelector('img')!
  picture.style.cssText = style
  const before = line.innerHTML

  setCaption(picture, ' Die Halle ')
  const frame = line.querySelector<HTMLElement>('.captioned')!
  expect(frame.style.display).toBe(display)
  setCaption(picture, 'Die <neue> Halle')
  expect(captionOf(picture)).toBe('Die <neue> Halle')
  expect(line.textContent).toBe('Vor Die <neue> Halle')

  setCaption(picture, ' ')
  expect(line.innerHTML).toBe(before)
})
