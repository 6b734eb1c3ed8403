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
  const latest = useLatest({ client: useHttpClient(), tenant: useTenant().activeTenant, user: useUser() })
  return useCallback(
    (file: File) => {
      const { client, tenant, user } = latest.current
      const body = new FormData()
      body.append('myFile', file)
      const address = client
        .post<{ link: string }>({
          url: `${user?.baseUrl}/api/file/inlinemailimage`,
          // The server takes the token from the address. It is read here, when it is needed, and written nowhere.
          params: { auth: user?.token ?? '' },
          headers: { 'x-tarnwell-mandant': String(tenant) },
          body,
        })
        .then(({ data }) => data.link)
        .finally(() => onTheirWay.delete(address))
      onTheirWay.add(address)
      return address
    },
    [latest],
  )
}
