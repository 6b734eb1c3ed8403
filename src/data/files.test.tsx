import { File } from 'node:buffer'
import { act, renderHook, waitFor } from '@testing-library/react'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { closeNotice, useNotices } from '../core/notify.ts'
import { useAuthenticatedObjectUrl } from './fileContent.ts'
import { type Attachment, truncateFileName, useAttachments } from './files.tsx'
import { startTestSession, type TestSession } from './testSession.tsx'

let session: TestSession
beforeAll(async () => {
  session = await startTestSession({ customers: 60 })
  // `fetch` is Node's and accepts only Node's own File and FormData. jsdom has no object URLs.
  vi.stubGlobal('File', File)
  vi.stubGlobal('FormData', (await new Response(new URLSearchParams()).formData()).constructor)
  URL.createObjectURL = vi.fn(() => 'blob:x')
  URL.revokeObjectURL = vi.fn()
})
afterAll(() => session.stop())
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
afterEach(() => {
  session.sandbox.faults.clear()
  closeNotice()
})

const file = (name: string, size = 10) =>
  new File(['x'.repeat(size)], name, { type: 'text/plain' }) as unknown as globalThis.File
const stored: Attachment[] = [
  { id: 1, fileName: 'Angebot.pdf', fileInfos: { fileSize: 40 } },
  { id: 2, fileName: 'Plan.pdf', fileInfos: { fileSize: 20 } },
]

async function openMask(options?: Parameters<typeof useAttachments>[1]) {
  const { result } = renderHook(
    () => ({
      attachments: useAttachments(stored, options),
      messages: useNotices().map(({ text }) => text),
    }),
    { wrapper: session.wrapper },
  )
  await waitFor(() => expect(result.current).toBeTruthy())
  const change = (make: (attachments: ReturnType<typeof useAttachments>) => void | Promise<void>) =>
    act(async () => {
      await make(result.current.attachments)
    })
  const names = () => result.current.attachments.fileList.map(({ fileName }) => fileName)
  return { result, change, names }
}

describe('attachments', () => {
  it('are uploaded immediately; all other changes wait until the form is saved', async () => {
    const { result, change, names } = await openMask()
    await change(({ uploadFiles }) => uploadFiles([file('a/b\\c\u0007.txt'), file('d.txt')]))
    const uploads = result.current.attachments.temporaryFileUploads
    expect(names()).toEqual(['Angebot.pdf', 'Plan.pdf', 'a_b_c_.txt', 'd.txt'])
    expect(uploads.map(({ id }) => session.sandbox.files.get(id)?.name)).toEqual(['a_b_c_.txt', 'd.txt'])

    await change(({ markFilesToUpdate }) => markFilesToUpdate({ ...stored[0]!, fileName: 'Alt.pdf' }))
    await change(({ markFilesToDelete }) => markFilesToDelete(['1', uploads[0]!.id]))
    expect(result.current.attachments.filesToUpdate, 'a removed file is not renamed').toEqual([])
    await change(({ markFilesToUpdate }) => markFilesToUpdate({ ...stored[1]!, fileName: 'Neu.pdf' }))
    expect(names()).toEqual(['Neu.pdf', 'd.txt'])
    expect(result.current.attachments).toMatchObject({
      fileIdsToDelete: [1],
      fileListDirty: true,
      currentUploadingFiles: 0,
    })

    await change(({ resetChanges }) => resetChanges())
    expect(result.current.attachments).toMatchObject({ fileList: stored, fileListDirty: false })
  })

  it('are a change as soon as they are chosen, even while a photo is still compressed', async () => {
    vi.stubGlobal('createImageBitmap', () => new Promise(() => {}))
    const { result, change } = await openMask()
    const photo = new File(['x'], 'Beleg.jpg', { type: 'image/jpeg' }) as unknown as globalThis.File
    await change(({ uploadFiles }) => void uploadFiles([photo], true))
    expect(result.current.attachments).toMatchObject({ currentUploadingFiles: 1, fileListDirty: true })
  })

  it('are a change from the start of the upload until they are removed again', async () => {
    const { result, change } = await openMask()
    await change(({ uploadFiles }) => void uploadFiles([file('a.txt')]))
    expect(result.current.attachments).toMatchObject({ currentUploadingFiles: 1, fileListDirty: true })
    await waitFor(() => expect(result.current.attachments.currentUploadingFiles).toBe(0))
    expect(result.current.attachments.fileListDirty).toBe(true)
    await change(({ markFilesToDelete }) => markFilesToDelete([result.current.attachments.temporaryFileUploads[0]!.id]))
    expect(result.current.attachments.fileListDirty).toBe(false)
  })

  it('cannot be renamed after saving, where the server does not support it', async () => {
    const { result, change } = await openMask({ keepsFileNames: true })
    await change(({ uploadFiles }) => uploadFiles([file('a.txt')]))
    const { fileList, canRename } = result.current.attachments
    expect(fileList.map(canRename)).toEqual([false, false, true])
  })

  it('skip refused uploads and name them, but repeat those that a broken connection has stopped', async () => {
    const { result, change, names } = await openMask()
    session.sandbox.controls.fault({ on: '/api/file', status: 500 })
    await change(({ uploadFiles }) => uploadFiles([file('a.txt')]))
    session.sandbox.controls.fault({ on: '/api/file', status: 503 })
    vi.spyOn(globalThis, 'fetch').mockRejectedValueOnce(new TypeError('Failed to fetch'))
    await change(({ uploadFiles }) => uploadFiles([file('b.txt'), file('c.txt'), file('leer.txt', 0)]))
    expect(names()).toEqual(['Angebot.pdf', 'Plan.pdf', 'b.txt', 'c.txt'])
    expect(result.current.messages).toEqual([expect.stringContaining('a.txt'), expect.stringContaining('leer.txt')])
  })

  it.each([
    ['the total must not reach it', [40], []],
    ['a refused file still counts towards the total', [70, 5], []],
    ['files before the refused one stay', [30, 30], [30]],
  ])('stay below the limit: %s', async (_, sizes, accepted) => {
    const { result, change } = await openMask({ maxAttachmentTotalSize: 100 })
    await change(({ uploadFiles }) => uploadFiles(sizes.map((size) => file(`${size}.txt`, size))))
    const { temporaryFileUploads } = result.current.attachments
    expect(temporaryFileUploads.map(({ fileInfos }) => fileInfos?.fileSize)).toEqual(accepted)
    expect(result.current.messages).toHaveLength(sizes.length - accepted.length)
  })
})

it('shortens long names but keeps the extension', () => {
  expect(truncateFileName(`${'a'.repeat(120)}.pdf`)).toBe(`${'a'.repeat(96)}.pdf`)
  expect(truncateFileName('a'.repeat(100))).toHaveLength(100)
})

it('shows protected pictures and sends the token only to the server', async () => {
  vi.spyOn(console, 'debug').mockImplementation(() => {})
  const id = await session.sandbox.files.add(file('bild.txt'))
  const { origin } = new URL(session.origin)
  const seen: [string, string | null][] = []
  const send = globalThis.fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation((input, init) => {
    const url = String(input)
    if (!url.endsWith('/graphql')) seen.push([new URL(url).host, new Headers(init?.headers).get('authorization')])
    return url.startsWith(origin) ? send(input, init) : Promise.reject(new TypeError('Failed to fetch'))
  })
  const { result, rerender } = renderHook(({ url }) => useAuthenticatedObjectUrl(url), {
    wrapper: session.wrapper,
    initialProps: { url: `${origin}/api/file/download?id=${id}` },
  })
  await waitFor(() => expect(result.current).toBe('blob:x'))
  rerender({ url: 'https://elsewhere.example/bild.png' })
  expect(result.current).toBeUndefined()
  await waitFor(() => expect(seen).toHaveLength(2))
  expect(seen).toEqual([
    [new URL(origin).host, expect.stringMatching(/^bearer /i)],
    ['elsewhere.example', null],
  ])
})
