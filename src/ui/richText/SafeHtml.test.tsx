import { fireEvent, render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { SafeHtml } from './SafeHtml.tsx'

test('links of a text open in a new tab, also those in a picture', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const html = '<a href="https://a.example/">A</a><map name="m"><area href="https://b.example/" alt="B"></map>'
  const { container } = render(<SafeHtml html={html} />)
  for (const link of container.querySelectorAll('a, area')) expect(fireEvent.click(link)).toBe(false)
  expect(open.mock.calls.map(([address]) => address)).toEqual(['https://a.example/', 'https://b.example/'])
})
