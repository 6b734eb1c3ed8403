import { useCallback } from 'react'
import { useTenant } from '../core/tenant.tsx'
import { useUser } from '../core/user.tsx'
import { useHttpClient } from '../core/userHttp.ts'
import { useLatest } from '../lib/useLatest.ts'
import { onceOnline, upload } from './upload.ts'

const onTheirWay = new Set<Promise<string>>()

/**
 * Waits until all pictures that were pasted into a text have been uploaded. Call it before saving the text. Returns
 * false when an upload has failed: the user has seen a message and decides whether to save without the picture.
 */
export async function inlinePicturesArrived() {
  let isWhole = true
  while (onTheirWay.size) {
    const uploads = await Promise.allSettled(onTheirWay)
    isWhole &&= uploads.every(({ status }) => status === 'fulfilled')
    // The editor then inserts the pictures and reports its new text.
    await new Promise((told) => setTimeout(told))
  }
  return isWhole
}

/** Uploads a picture for use inside a text. Returns its address. */
export function useUploadInlinePicture() {
  const latest = useLatest({ client: useHttpClient(), tenant: useTenant().activeTenant, user: useUser() })
  return useCallback(
    (file: File) => {
      const { client, tenant, user } = latest.current
      const body = new FormData()
      body.append('file', file)
      const request = {
        url: `${user?.baseUrl}/api/file/inlinemailimage`,
        // This endpoint reads the token from the address. Never log or store this address.
        params: { auth: user?.token ?? '' },
        headers: { 'x-tarnwell-mandant': String(tenant) },
        body,
      }
      const address = onceOnline(() => upload<{ link: string }>(client, request))
        .then(({ link }) => link)
        .finally(() => onTheirWay.delete(address))
      onTheirWay.add(address)
      return address
    },
    [latest],
  )
}
