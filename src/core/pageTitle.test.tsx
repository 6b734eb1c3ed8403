/*
 * Mounts several titles side by side and checks which one the tab shows as they change and go.
 * Each check waits, because the title is set in a later turn.
 */
import { render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { useDocumentTitle } from './pageTitle.ts'

const Screen = ({ title, priority }: { title: string; priority?: number }) => {
  useDocumentTitle(title, { priority })
  return null
}

test('the title with the highest priority names the tab, then the newest one', async () => {
  const shows = (title: string) => vi.waitFor(() => expect(document.title).toBe(title))
  const page = render(<Screen title="Customers" />)
  const form = render(<Screen title="Offer 17" priority={1} />)
  const other = render(<Screen title="Suppliers" />)
  await shows('Offer 17')
  form.unmount()
  await shows('Suppliers')
  // A changed title gives up its claim and makes a new one, so "Customers (3)" now counts as newer
  // than "Suppliers".
  page.rerender(<Screen title="Customers (3)" />)
  await shows('Customers (3)')
  page.unmount()
  other.unmount()
  await shows('')
})
