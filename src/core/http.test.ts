import { beforeEach, expect, it, vi } from 'vitest'
import { HttpClient, HttpError, isOwnServer } from './http.ts'

const answer = (body: string | null, status = 200) =>
  vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(body, { status }))
const sent = () => {
  const [url, options] = vi.mocked(fetch).mock.lastCall!
  return { url, ...options, headers: Object.fromEntries(options?.headers as Headers) }
}
const url = 'https://server.example/api/file'
beforeEach(() => void answer('{}'))

it('sends the headers and the body of the request', async () => {
  const client = new HttpClient({ Authorization: 'bearer a', 'Content-Type': 'text/plain' })
  await client.post({ url, body: [1], headers: { authorization: 'bearer b' }, contentType: 'application/json' })
  expect(sent()).toMatchObject({
    url,
    method: 'POST',
    body: '[1]',
    headers: { authorization: 'bearer b', 'content-type': 'application/json' },
  })

  const form = new FormData()
  await new HttpClient().put({ url, params: { name: 'Müller & Söhne', page: 2 }, body: form })
  expect(sent()).toMatchObject({ url: `${url}?name=M%C3%BCller+%26+S%C3%B6hne&page=2`, body: form, headers: {} })
})

it.each([
  ['{"a":1}', 200, { status: 200, data: { a: 1 } }],
  ['<html>', 200, { status: 200, data: {} }],
  [null, 204, { status: 204, data: {} }],
  ['', 404, new HttpError(404, '')],
  ['{"type":15}', 401, new HttpError(401, '{"type":15}')],
])('parses %j with status %d', async (body, status, expected) => {
  vi.spyOn(console, 'error').mockReturnValue()
  answer(body, status)
  expect(await new HttpClient().get({ url }).catch((error: unknown) => error)).toEqual(expected)
})

it.each(['JSON', 'blob'] as const)(
  'fails when the connection breaks in the middle of the response (%s)',
  async (responseType) => {
    const broken = new ReadableStream({ pull: (body) => body.error(new TypeError('network error')) })
    vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(broken))
    await expect(new HttpClient().get({ url, responseType })).rejects.toThrow('network error')
  },
)

it.each([
  ['https://server.example/api/file', true],
  ['/assets/logo.svg', true],
  ['https://server.example.evil.example/api', false],
  ['http://server.example/api', false],
  ['https://pictures.example/a.png', false],
])('sends the token to %s: %s', async (address, isTrusted) => {
  const client = new HttpClient({ Authorization: 'bearer a' }, (to) => isOwnServer(to, 'https://server.example'))
  await client.get({ url: address })
  expect(sent().headers).toEqual(isTrusted ? { authorization: 'bearer a' } : {})
})

it('repeats a refused request with the renewed token, also in an address that contains it', async () => {
  vi.spyOn(globalThis, 'fetch').mockResolvedValueOnce(new Response('', { status: 401 }))
  const client = new HttpClient({ Authorization: 'bearer old' }, undefined, async () => 'new')
  await client.post({ url, params: { auth: 'old', page: 2 } })
  expect(sent()).toMatchObject({ url: `${url}?auth=new&page=2`, headers: { authorization: 'bearer new' } })
})
