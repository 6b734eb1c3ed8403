// @vitest-environment node
import { expect, test } from 'vitest'
import { fromClipboard } from './fromClipboard.ts'

test('text that was copied in the dark theme is not white when it is pasted', () => {
  const copied =
    '<b style="color: rgb(242, 242, 242); background-color: rgb(242, 242, 242); font-size: medium;">a</b><i style="font-size: medium; color: rgb(1, 2, 3);">b</i>'
  expect(fromClipboard(copied, 'rgb(242, 242, 242)')).toBe(
    '<b style=" background-color: rgb(242, 242, 242); ">a</b><i style="font-size: medium; color: rgb(1, 2, 3);">b</i>',
  )
})
