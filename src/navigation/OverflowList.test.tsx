/*
 * Tests the overflow logic with a simulated layout, since the test DOM computes no sizes. The
 * mocked measurement derives the width of the spacer from `room` and the number of elements in the
 * line.
 */
import { act, render, screen } from '@testing-library/react'
import { beforeEach, expect, it, vi } from 'vitest'
import { OverflowList } from './OverflowList.tsx'

/** The available width. Each item and the menu are 10 wide. */
let room = 0
let resize: (width: number) => void

beforeEach(() => {
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
    // The spacer itself is not counted, hence minus one.
    const used = 10 * (this.parentElement!.children.length - 1)
    return { width: Math.min(1, Math.max(0, room - used)) } as DOMRect
  })
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(report: (entries: object[]) => void) {
        // `room` must change before the report, because the render that follows measures again.
        resize = (width) => {
          room = width
          act(() => report([{ contentRect: { width } }]))
        }
      }
      observe() {}
      disconnect() {}
    },
  )
})

it('moves items that do not fit into the menu and back', () => {
  const items = ['a', 'b', 'c', 'd']
  room = 31
  render(
    <OverflowList
      items={items}
      visibleItemRenderer={(item) => <b key={item}>{item}</b>}
      overflowRenderer={(rest) => rest.length > 0 && <i>{rest.join()}</i>}
    />,
  )
  const line = () => screen.getByText('a').parentElement!.textContent
  // This reads as `a`, `b` and the menu `c,d`. Three items and the menu need 40 of the 31, two and
  // the menu need 30.
  expect(line()).toBe('abc,d')
  resize(41)
  expect(line()).toBe('abcd')
  resize(21)
  expect(line()).toBe('ab,c,d')
  resize(35)
  expect(line()).toBe('abc,d')
})
