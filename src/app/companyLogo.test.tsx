import { act, renderHook, waitFor } from '@testing-library/react'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { CompanyLogoProvider, useCompanyLogo } from '../core/companyLogo.tsx'
import { startTestSession, type TestSession } from '../data/testSession.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession()
  Object.assign(URL, { createObjectURL: () => 'blob:logo', revokeObjectURL: () => {} })
})
afterAll(() => session.stop())

/** A server that stores one picture and fails at the first request. */
function serveOnePicture() {
  const { fetch } = globalThis
  let picture: Blob | undefined
  let isBroken = true
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, options) => {
    if (!String(url).includes('type=CompanyPictureSimpleMode')) return fetch(url, options)
    const sent = options?.body instanceof FormData ? (options.body.get('myFile') as File) : undefined
    if (sent?.size === 0 || isBroken) {
      isBroken = false
      return new Response('', { status: 500 })
    }
    picture = sent ?? picture
    const ok = !!picture
    return {
      ok,
      status: ok ? 200 : 404,
      blob: async () => picture,
      text: async () => '"saved"',
    } as unknown as Response
  })
}

test('loads the company logo when a document needs it, and again after an upload', async () => {
  serveOnePicture()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { result } = renderHook(useCompanyLogo, {
    wrapper: ({ children }) => (
      <session.wrapper>
        <CompanyLogoProvider>{children}</CompanyLogoProvider>
      </session.wrapper>
    ),
  })
  // An error does not mean that there is no logo.
  await waitFor(() => expect(result.current?.retryLogo).toBeDefined())
  expect(result.current?.isLogoKnown).toBe(false)
  act(() => result.current!.retryLogo!())
  await waitFor(() => expect(result.current!.isLogoKnown).toBe(true))
  expect(result.current).toMatchObject({ logoURL: '', logoBase64: '', uploadingLogo: false, retryLogo: undefined })

  const upload = (content: string) =>
    act(() => result.current!.uploadCompanyPictureSimpleModeFile(new File([content], 'logo.svg')))
  expect(await upload('<svg/>')).toBe('saved')
  await waitFor(() => expect(result.current?.uploadingLogo).toBe(false))
  expect(result.current).toMatchObject({ logoURL: 'blob:logo', logoBase64: expect.stringMatching(/base64,/) })

  await expect(upload('')).rejects.toMatchObject({ status: 500 })
  expect(result.current?.uploadingLogo).toBe(false)
})
