import { useCallback } from 'react'
import { useTenant } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { useHttpClient } from '../core/userHttp.ts'
import { useLatest } from '../lib/useLatest.ts'

const onTheirWay = new Set<Promise<string>>()

/**
 * Whoever saves a text waits until the pictures that were put into it stand there. False when one of them did not
 * arrive: its owner has just been told, and decides what becomes of the text without it.
 */
export async function inlinePicturesArrived() {
  let isWhole = true
  while (onTheirWay.size) {
    const uploads = await Promise.allSettled(onTheirWay)
    isWhole &&= uploads.every(({ status }) => status === 'fulfilled')
    // The editor inserts them and tells its new text.
    await new Promise((told) => setTimeout(told))
  }
  return isWhole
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
