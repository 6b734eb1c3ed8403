import { useCallback } from 'react'
import { useTenant } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { useHttpClient } from '../core/userHttp.ts'
import { useLatest } from '../lib/useLatest.ts'

const onTheirWay = new Set<Promise<string>>()

/** Whoever saves a text waits until the pictures that were put into it stand there. */
export async function inlinePicturesArrived() {
  while (onTheirWay.size) {
    await Promise.allSettled(onTheirWay)
    // The editor inserts them and tells its new text.
    await new Promise((told) => setTimeout(told))
  }
}

/** Keeps a picture that stands in a text, and answers its address. */
export function useUploadInlinePicture() {
  const client = useHttpClient()
  const { activeTenant } = useTenant()
  const latest = useLatest({ client, activeTenant, user: useUser() })
  const upload = useCallback(
    async (file: File) => {
      const { client, activeTenant, user } = latest.current
      const body = new FormData()
      body.append('myFile', file)
      // The server takes the token from the address. It is read here, when it is needed, and written nowhere.
      const { data } = await client.post<{ link: string }>({
        url: `${user?.baseUrl}/api/file/inlinemailimage`,
        params: { auth: user?.token ?? '' },
        headers: { 'x-tarnwell-mandant': String(activeTenant) },
        body,
      })
      return data.link
    },
    [latest],
  )
  return useCallback(
    (file: File) => {
      const work = upload(file)
      onTheirWay.add(work)
      const end = () => onTheirWay.delete(work)
      work.then(end, end)
      return work
    },
    [upload],
  )
}
