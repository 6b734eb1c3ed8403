import { act, render, screen } from '@testing-library/react'
import { createBrowserRouter, RouterProvider, useSearchParams } from 'react-router'
import { expect, test } from 'vitest'
import { Dialog, PreviewDialog } from './Dialog.tsx'

function Page() {
  const [query] = useSearchParams()
  return (
    <>
      <Dialog open={query.has('question')} title="Sicher?" onClose={() => {}} />
      {query.has('preview') && <PreviewDialog open aria-label="preview" />}
    </>
  )
}

test('the preview of a narrowed window does not cover an open form or question, and appears after it', async () => {
  const router = createBrowserRouter([{ path: '*', element: <Page /> }])
  render(<RouterProvider router={router} />)
  const showsPreview = async (address: string) => {
    await act(() => router.navigate(address))
    return !!screen.queryByRole('dialog', { name: 'preview', hidden: true })
  }
  const form = '/customers/details/customer/1?preview'
  expect(await showsPreview(form)).toBe(false)
  expect(await showsPreview('/customers?preview')).toBe(true)
  expect(await showsPreview(form), 'below the form that opens from it').toBe(true)

  expect(await showsPreview('/customers?question')).toBe(false)
  expect(await showsPreview('/customers?question&preview')).toBe(false)
  expect(await showsPreview('/customers?preview')).toBe(true)
})
